// A mine drawn in rows below a Kolv, the same on all machines, with a Tarrow for each machine's player.
//   Shaft mine({"##.##",                      // the middle column lies below the Kolv
//               "#i.w#"}, 1);                 // i: iron, w: water, s: sand; one client
//   mine.on(1); Level->map->getTile({-1, 1});
#pragma once
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/shared/Carryable.h"
#include "tests/kolv/Crew.h"

struct Shaft : Crew {
    explicit Shaft(const std::vector<std::string>& rows, int clients = 0) : Crew(clients) {
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            auto map = makeScene<Map>("content/map/Map");
            Level->map = tree().root()->add(map);
            map->biomes = {"grey"};
            map->setTileData(drawn(rows));
            map->init();
            Level->drops->free();
            Level->drops = as<Drops>(map->dropSystem);
            map->revealInitialState();
        }
        steps(5);
        on(0);
    }
    static MapData drawn(const std::vector<std::string>& rows) {
        MapData grid;
        int middle = int(rows[0].size()) / 2, deep = int(rows.size());
        for (int y = -1; y <= deep; ++y)
            for (int x = -middle - 1; x <= middle + 1; ++x) {
                bool isRim = y < 0 || y == deep || std::abs(x) > middle;
                char sign = isRim ? 'x' : rows[size_t(y)][size_t(x + middle)];
                static constexpr std::string_view SIGNS = ".iws#x";
                static constexpr int CODES[] = {TILE_EMPTY, TILE_IRON,       TILE_WATER,
                                                TILE_SAND,  TILE_DIRT_START, TILE_BORDER};
                int code = y < 0 && x == 0 ? int(TILE_EMPTY) : CODES[SIGNS.find(sign)];
                grid.setBiomev({x, y}, 0);
                grid.setHardnessv({x, y}, code == TILE_BORDER ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                grid.setResourcev({x, y}, code);
            }
        return grid;
    }
    static Vec2 at(Vec2i cell) { return Level->map->getTilePos(cell); }
    static void dig(Vec2i cell) {
        Tile* tile = Level->map->getTile(cell);
        REQUIRE(tile);
        tile->hit({0, 1}, tile->maxHealth, "team1");
    }
    template <class T = Carryable> static std::vector<T*> loose(std::string_view type = "") {
        std::vector<T*> found;
        for (auto& [uid, drop] : Level->drops->getAllDrops())
            if (auto wanted = as<T>(drop);
                wanted && !wanted->isDying() && (type.empty() || drop->type == type))
                found.push_back(wanted);
        return found;
    }
    // Sets the number of waves that have passed, as some gadgets count them.
    void cycle(int number) {
        on(0);
        set(".monsters.cycle", number);
        steps(3);
        on(0);
    }
};
