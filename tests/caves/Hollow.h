// One open cave, the same on every machine, with a player of each machine in front of it.
//   Hollow cave("helmet", 1);                    // its id or scene, and how many clients
//   cave.press(1);                               // the client's Tarrow uses it
//   cave.at<FindCave>(1)->hasFind;               // as the client sees it
#pragma once
#include "content/caves/FindCave.h"
#include "content/drop/Drop.h"
#include "content/map/Map.h"
#include "content/shared/ResourceGrabber.h"
#include "content/shared/StateSynchronizer.h"
#include "tests/carry/Diggers.h"

struct Hollow : Diggers {
    static constexpr Vec2i PLACE{3, 3};
    explicit Hollow(const std::string& id, int clients = 0, Weather weather = {})
        : Diggers(clients, weather) {
        on(0);
        GameWorld->prepareCleanData();
        Data->apply("monsters.waveinterval", 80);
        Data->apply("monsters.additionalwaveintervalwithoutpause", 0);
        Dict rules = Data->serialize();
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            if (i > 0) Data->replaceAll(rules);
            Level->teams = {"team1"};
            dig(id);
        }
        for (size_t i = 0; i < size(); ++i) tellState(i, LEVEL_STAGE_SYNC);
    }

    template <class T = Cave> T* at(size_t machine) {
        on(machine);
        T* cave = as<T>(tree().first<Cave>("cave"));
        REQUIRE(cave);
        return cave;
    }
    // The player of one machine uses the cave.
    bool press(size_t machine, int what = 0) { return at<Cave>(machine), use(machine, what); }
    // All drops of one type on one machine.
    std::vector<Carryable*> drops(size_t machine, std::string_view type) {
        on(machine);
        std::vector<Carryable*> all;
        for (auto& [uid, drop] : Level->drops->getAllDrops())
            if (drop && drop->type == type && !drop->isDying()) all.push_back(drop.get());
        return all;
    }
    // Puts a drop of the team into the mine.
    Carryable* bring(const std::string& type, Vec2 place) {
        on(0);
        return Level->drops->networkSpawn({.type = type, .position = place, .team = "team1"});
    }
    void feed(const std::string& grabber = "ResourceGrabber") {
        auto area = at(0)->template child<ResourceGrabber>(grabber);
        REQUIRE(area);
        bring(area->dropType, area->globalPosition());
    }

private:
    bool use(size_t machine, int what) { return as<SharedUse>(at(machine))->use(tarrow(machine), what); }
    static void dig(const std::string& id) {
        MapData grid;
        for (int y = -2; y < 12; ++y)
            for (int x = -12; x <= 12; ++x) {
                bool isRim = y < -1 || y == 11 || std::abs(x) == 12;
                grid.setBiomev({x, y}, 0);
                grid.setHardnessv({x, y}, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                bool isOpen = y < 9 && !(y == 6 && x >= 2 && x < 9); // a floor of rock below the cave
                grid.setResourcev({x, y}, isRim ? TILE_BORDER : isOpen ? TILE_EMPTY : TILE_DIRT_START);
            }
        auto map = tree().root()->add(makeScene<Map>("content/map/Map"));
        Level->map = map;
        map->join("world"); // the mine stands still in a pause
        map->biomes = {"grey"};
        map->setTileData(grid);
        map->init();
        std::string scene = Cave::sceneOf(id);
        auto cave = makeScene<Cave>(scene.empty() ? id : scene);
        cave->updateUsedTileCoords();
        map->addLandmark(PLACE, cave);
        map->revealInitialState();
    }
};
