// Digging with several players: each machine breaks rock by itself, but in the end all have the same mine.
#include "content/map/Map.h"
#include "content/map/MapTrial.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "content/shared/Carryable.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"
#include <numeric>
#include <unordered_set>

namespace {
constexpr size_t HOST_SIDE = 0, CLIENT_SIDE = 1;

struct DigSite : Trip {
    explicit DigSite(Weather weather = {}) : Trip(1, weather) {
        setOff();
        seconds(12); // until the Kolv has landed
    }
    // Indexing the trip makes that machine current, and Level->map is then its map. The choice
    // stays in force after the call, so code that used mine() for one machine must choose again
    // before it works on another.
    Map& mine(size_t machine) {
        (*this)[machine];
        return *Level->map;
    }

    // The first `count` cells of dirt and ore that players reach if they dig in all directions.
    std::vector<Vec2i> cellsToDig(size_t count) {
        // A breadth-first search from the entry over the host's grid. Empty cells are passed
        // through but not listed, other kinds of cells block the way, and `met` keeps a cell from
        // being queued twice. Near cells come first, so a shorter prefix can still be dug. The
        // result is smaller than `count` if the mine runs out.
        auto& grid = mine(HOST_SIDE).getTileData();
        std::vector<Vec2i> open{{0, 0}}, found;
        std::unordered_set<Vec2i> met{{0, 0}};
        // Goes by index because the loop appends to `open`, which would make iterators invalid.
        for (size_t i = 0; i < open.size() && found.size() < count; ++i) {
            int id = grid.getResourcev(open[i]);
            if (id > TILE_SAND && id != TILE_DIRT_START) continue;
            if (id != TILE_EMPTY) found.push_back(open[i]);
            for (Vec2i side : CONST.DIRECTIONS)
                if (grid.getHardnessv(open[i] + side) >= 0 && met.insert(open[i] + side).second)
                    open.push_back(open[i] + side);
        }
        return found;
    }
    // Hits some of the cells that are visible on this machine. Returns false if there are none left.
    bool hitSome(size_t machine, const std::vector<Vec2i>& cells, Random& dice, int hits = 4) {
        Map& map = mine(machine);
        std::vector<Vec2i> seen;
        for (Vec2i cell : cells)
            if (map.getTile(cell)) seen.push_back(cell);
        // A cell can be picked again after it broke in this same call, so the tile is looked up
        // anew. Such a miss still uses up one of the hits.
        while (hits-- > 0 && !seen.empty())
            if (Tile* tile = map.getTile(dice.pick(seen))) tile->hit({0, -24}, 2, "team1", "tarrow1");
        return !seen.empty();
    }
    bool allRest() {
        (*this)[HOST_SIDE];
        return std::ranges::all_of(Level->drops->getAllDrops(),
                                   [](auto& drop) { return drop.second->isAsleep(); });
    }
};
} // namespace

TEST_CASE("players who dig the same rock at once get the same mine and ore, and so does a late guest") {
    DigSite site({.delay = 0.1});
    auto cells = site.cellsToDig(550);
    REQUIRE(cells.size() == 550);
    // The last 50 of the 550 cells are kept for the moment when the third machine joins. They lie
    // farthest out, next to what is dug first.
    std::vector later(cells.begin() + 500, cells.end());
    cells.resize(500);

    Random dice[] = {Random(1), Random(2)};
    for (int step = 0; step < 6000; ++step) {
        bool host = site.hitSome(HOST_SIDE, cells, dice[0]),
             client = site.hitSome(CLIENT_SIDE, cells, dice[1]);
        // Ends when neither side can see one of the 500 cells. The second that follows is for
        // messages still under way, as the net has a delay of 0.1.
        if (!host && !client) break;
        site.steps(1);
    }
    site.seconds(1);
    for (size_t machine : {HOST_SIDE, CLIENT_SIDE})
        for (Vec2i cell : cells) CHECK(site.mine(machine).isTileEmpty(cell));
    Dict grid = site.mine(HOST_SIDE).getMapData();
    CHECK(site.mine(CLIENT_SIDE).getMapData() == grid);

    // Drops are compared by position, so they must have come to rest on the host first. It waits
    // 90 seconds at most.
    for (int patience = 90; patience > 0 && !site.allRest(); --patience) site.seconds(1);
    site[CLIENT_SIDE]; // a client sees drops that have fallen far away only when its player comes near
    // The mean of the cells. The 500 must match the size that `cells` was cut to above.
    Vec2 middle = std::accumulate(cells.begin(), cells.end(), Vec2(),
                                  [](Vec2 sum, Vec2i cell) { return sum + Vec2(cell) / 500; });
    Tarrows->getTarrow("player2")->setPosition(Level->map->getTilePos(Vec2i(middle.round())));
    site.seconds(5);
    site[HOST_SIDE];
    std::map<int, Vec2> places;
    for (auto& [uid, drop] : Level->drops->getAllDrops()) places[uid] = drop->position();
    CHECK(places.size() > 50);
    site[CLIENT_SIDE];
    auto copies = Level->drops->getAllDrops();
    CHECK(copies.size() == places.size());
    for (auto& [uid, copy] : copies) {
        CAPTURE(uid);
        REQUIRE(places.contains(uid));
        CHECK(copy->position().distanceTo(places[uid]) < 1);
    }

    // The rock goes on breaking while a third machine joins, also deep down.
    auto deep = site.cellsToDig(900);
    REQUIRE(deep.size() == 900);
    auto reveal = [&] {
        // Takes the farthest cell and then drops nine from the end, so the reveals are spread out:
        // ten calls bring 900 cells down to 810. The loop below goes on until 400 or fewer are
        // left.
        site.mine(HOST_SIDE).networkRevealTile(deep.back());
        deep.resize(deep.size() - 9);
    };
    for (int i = 0; i < 10; ++i) reveal();
    size_t late = site.join();
    int broken = 0;
    for (int step = 0; step < 4000 && site.stateOf(late) != LEVEL_STAGE_SYNC; ++step) {
        // Breaks up to two tiles per step, but not before the handshake is over, so that the
        // changes fall into the time in which the newcomer is loading the mine. The 50 cells need
        // at least 25 steps.
        for (int i = 0; i < 2 && site.stateOf(late) != HANDSHAKE; ++i) {
            Map& map = site.mine(HOST_SIDE);
            // Hidden or broken cells have no tile, and a tile that has lost its health may still
            // be there for a moment. Both are passed over, so `broken` counts each cell once.
            auto next = std::ranges::find_if(
                later, [&](Vec2i cell) { return map.getTile(cell) && map.getTile(cell)->health > 0; });
            if (next == later.end()) break;
            map.getTile(*next)->hit({0, -24}, 1000, "team1");
            ++broken;
        }
        if (step % 10 == 0 && deep.size() > 400) reveal();
        site.steps(1);
        if (step % 10 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    REQUIRE(site.reach(LEVEL_STAGE_SYNC));
    CHECK(broken == 50);
    grid = site.mine(HOST_SIDE).getMapData();
    CHECK(site.mine(CLIENT_SIDE).getMapData() == grid);
    CHECK(site.mine(late).getMapData() == grid);
    auto seen = site.mine(HOST_SIDE).getVisibleTileCoords();
    CHECK(site.mine(CLIENT_SIDE).getVisibleTileCoords() == seen);
    CHECK(site.mine(late).getVisibleTileCoords() == seen);
}

TEST_CASE("the host refuses invalid hits and reveals, but accepts that a tile broke on a client") {
    DigSite site;
    double health = site.mine(HOST_SIDE).getTile({0, 0})->health;
    Map& map = site.mine(CLIENT_SIDE);
    for (double damage : {-5.0, double(INFINITY), double(NAN)})
        Call(map.tilesNode, "propagate_hit", {Vec2i(0, 0), Vec2(), damage, "team1", "tarrow1"}).toHost();
    // A hit for a team that the sender doesn't belong to.
    Call(map.tilesNode, "propagate_hit", {Vec2i(0, 0), Vec2(), 5.0, "team9", "tarrow1"}).toHost();
    // A hit on the border of the mine.
    Call(map.tilesNode, "propagate_hit", {Vec2i(1, -1), Vec2(), 5.0, "team1", "tarrow1"}).toHost();
    Call(&map, "remoteRevealTile", {Vec2i(900, 900)}).toHost();
    // Read before the next steps, while the six calls are still on their way: three bad damages, a
    // foreign team, the border and a cell far outside.
    uint64_t refused = site[HOST_SIDE].room<Net>().refused;
    site.steps(4);
    CHECK(site[HOST_SIDE].room<Net>().refused == refused + 6);
    CHECK(site.mine(HOST_SIDE).getTile({0, 0})->health == health);
    // Refused calls don't cost the client its place in the game.
    CHECK(site.stateOf(CLIENT_SIDE) == LEVEL_STAGE_SYNC);

    // A tile that broke on a client breaks everywhere, though it was harder on the host.
    Tile* tough = site.mine(HOST_SIDE).getTile({0, 0});
    // By the host's own numbers this tile would take ten hits of 5. One hit on the client breaks
    // the client's softer copy, and the host must follow that instead of its own count.
    tough->health = 50, tough->maxDamagePerHit = 5;
    site.mine(CLIENT_SIDE).getTile({0, 0})->hit({0, -24}, 20, "team1", "tarrow1");
    site.steps(8);
    CHECK(site.mine(HOST_SIDE).isTileEmpty({0, 0}));
}

TEST_CASE("a mine begins with one tile to dig, which is heard where it breaks") {
    Game game;
    makeServices(game);
    auto trial = makeScene<MapTrial>("content/map/MapTrial");
    trial->digsShafts = false;
    game.root()->add(trial);
    game.steps(1);
    Map& map = *Level->map;
    auto tiles = [&] {
        return std::ranges::count_if(map.tilesNode->children(),
                                     [](auto& node) { return as<Tile>(node.get()); });
    };
    // The tile to dig at {0, 0} and the two pieces of border beside the entry.
    CHECK(tiles() == 3);
    for (Vec2i side : {Vec2i(-1, -1), Vec2i(1, -1)}) CHECK(map.getTile(side)->type == "border");
    Tile* first = map.getTile({0, 0});
    REQUIRE(first->type == "dirt");

    first->hit({0, -24}, first->maxHealth, "team1");
    game.steps(3);
    // The broken tile is gone and its neighbours to the left, to the right and below have
    // appeared: 3 - 1 + 3 = 5.
    CHECK(tiles() == 5);
    // The sound is looked for among the map's children, since the tile that caused it is gone by
    // now, and it must sit at the position of the broken cell.
    bool heard = std::ranges::any_of(map.children(), [&](auto& node) {
        auto sound = as<Sound>(node.get());
        return sound && sound->simulatedPosition == map.getTilePos({0, 0});
    });
    CHECK(heard);
}
