// Mines for two Kolvs: made of two halves, or of one half and its mirror image.
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/mine/MapData.h"
#include "stages/landing/MapMaking.h"
#include "systems/Const.h"
#include "tests/Game.h"
#include <thread>

namespace {
// MapMaking runs here without a level stage. The seed goes into the global Level, and the two
// flags of the double mine go into the archetype before MapMaking gets it.
struct Twins : Game {
    Twins() { makeServices(*this); }
    std::shared_ptr<MapData> make(int64_t seed, bool mirrored) {
        Level->levelSeed = seed;
        auto archetype = MapArchetype::load("versus").value();
        archetype.doubleKolvMap = true, archetype.mirrorDoubleMap = mirrored;
        MapMaking making(archetype);
        auto state = making.start();
        // The loop ends at every state but Working, a failure included, and the state isn't passed
        // on. The caller has to check the returned pointer.
        for (; state == MapMaking::State::Working; state = making.update()) std::this_thread::yield();
        return making.tileData;
    }
};

// All cells that a Tarrow can reach from the cell `from`.
std::vector<Vec2i> reachable(const MapData& map, Vec2i from) {
    // The flood marks its cells in a copy, so the mine under test stays as it was made.
    MapData rest = map;
    std::vector<Vec2i> open{from}, reached;
    while (!open.empty()) {
        Vec2i cell = open.back();
        open.pop_back();
        int hardness = rest.getHardnessv(cell);
        if (hardness < 0 || hardness == HARDNESS_INDESTRUCTIBLE) continue;
        // A visited cell gets a negative hardness, which also stops the flood. A cell pushed by
        // several neighbours is therefore counted once.
        rest.setHardnessv(cell, -1);
        reached.push_back(cell);
        for (Vec2i side : CONST.DIRECTIONS) open.push_back(cell + side);
    }
    return reached;
}

// The sizes of all connected groups of cells with the resource `id`, sorted.
std::vector<size_t> groupsOf(const MapData& map, int id) {
    MapData rest = map;
    std::vector<size_t> sizes;
    // The starts come from the untouched map while the cells are cleared in the copy. In a group
    // of five, the first start counts 5; the other four find their cells cleared, count 0 and add
    // nothing.
    for (Vec2i start : map.getResourceCellsById(id)) {
        std::vector<Vec2i> open{start};
        size_t size = 0;
        while (!open.empty()) {
            Vec2i cell = open.back();
            open.pop_back();
            if (rest.getResourcev(cell) != id) continue;
            rest.clearResource(cell), ++size;
            for (Vec2i side : CONST.DIRECTIONS) open.push_back(cell + side);
        }
        if (size > 0) sizes.push_back(size);
    }
    return sizes;
}
} // namespace

TEST_CASE("two halves make one mine with two entrances, a way between them, and whole chambers") {
    Twins game;
    for (bool mirrored : {false, true})
        for (int seed = 1; seed <= 12; ++seed) {
            CAPTURE(mirrored);
            CAPTURE(seed);
            auto mine = game.make(seed * 1000, mirrored);
            game.takeErrors(); // failed attempts log errors
            REQUIRE(mine);
            auto entries = mine->getEntryCoords();
            REQUIRE(entries.size() == 2);
            CHECK(entries[0] == Vec2i(0, -2));
            CHECK(entries[1].x > 40);

            auto reached = reachable(*mine, entries[0]);
            CHECK(std::ranges::find(reached, entries[1]) != reached.end());
            // also counts some cells at the ends of the two shafts, which `reachable` leaves out
            int remaining = mine->getMineableTileCount();
            CHECK(int(reached.size()) >= remaining - 10);

            using Sizes = std::vector<size_t>;
            // Round brackets make this two groups of 12 cells, not the list {2, 12}. Likewise
            // there must be four switches of one cell and six gadgets of five. A chamber cut in
            // two at the seam would change these lists.
            CHECK(groupsOf(*mine, TILE_RELIC) == Sizes(2, 12));
            CHECK(groupsOf(*mine, TILE_RELIC_SWITCH) == Sizes(4, 1));
            CHECK(groupsOf(*mine, TILE_GADGET) == Sizes(6, 5));
            for (int id : {TILE_RELIC, TILE_RELIC_SWITCH, TILE_GADGET})
                for (Vec2i cell : mine->getResourceCellsById(id))
                    CHECK(mine->getHardnessv(cell) < HARDNESS_INDESTRUCTIBLE);
        }
}
