// Plants in the mine: they appear after waves where there is room and nobody looks, and disappear with their
// rock.
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecoration.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/decorations/DecorPattern.h"
#include "content/map/sketches/MapSketch.h"
#include "content/map/tile/Tile.h"
#include "engine/core/TextForm.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Game.h"
#include <set>

namespace {
// A mine drawn as text, where '#' is rock and '.' is open. The column and row of a character are
// its cell, so {3, 2} is the fourth character of the third row. Tests call endWave() to let plants
// grow and seconds() to let them show.
struct Meadow : Game {
    Map* map;

    explicit Meadow(std::vector<std::string> rows, std::vector<std::string> biomes = {"grey"}) {
        makeServices(*this);
        Level->teams = {"team1"};
        auto sketch = make<MapSketch>();
        sketch->rows = std::move(rows);
        sketch->biomes = std::move(biomes);
        root()->add(sketch);
        // The sketch makes the map when it enters the tree, so rows and biomes must be set before
        // add(), and Level->map can be read only after it.
        map = Level->map;
        steps(2);
    }
    // A mine with long floors and ceilings, without any plant yet.
    static std::vector<std::string> galleries(int count, int width) {
        // Each hall is one cell high and lies between full rows of rock, with one more row to
        // close the last: 4 halls of width 30 give 9 rows with 28 open cells per hall. The width
        // must be at least 2, or the subtraction wraps around.
        std::vector<std::string> rows;
        for (int i = 0; i < count; ++i) {
            rows.push_back(std::string(size_t(width), '#'));
            rows.push_back("#" + std::string(size_t(width) - 2, '.') + "#");
        }
        rows.push_back(std::string(size_t(width), '#'));
        return rows;
    }
    void endWave() {
        // The flag goes up first so that setting it to false is a real change, which is what ends
        // a wave.
        Data->apply("team1.monsters.wavepresent", true);
        Data->apply("team1.monsters.wavepresent", false);
        steps(20); // each wave adds some plants
    }
    std::vector<BorderDecoration*> plants() {
        std::vector<BorderDecoration*> all;
        // Plants hang two levels down, in the squares of the decorations. Those that are already
        // dying are left out, so a plant whose rock has just broken no longer counts.
        for (auto& square : map->decorations()->children())
            for (auto& node : square->children())
                if (auto plant = as<BorderDecoration>(node.get()); plant && !plant->isDying())
                    all.push_back(plant);
        return all;
    }
    double share() { // the share of plants that are visible
        auto all = plants();
        // Without plants this is 0 / 0 and gives NaN, which fails the comparisons that the tests
        // make with it. An empty mine therefore can't pass as one with the right share.
        return double(std::ranges::count_if(all, [](auto plant) { return plant->isVisible(); })) /
               double(all.size());
    }
};
} // namespace

TEST_CASE("a mine that is loaded again has the same plants, grown as far as before") {
    Meadow meadow(Meadow::galleries(4, 30));
    for (int wave = 0; wave < 4; ++wave) meadow.endWave();
    meadow.seconds(6); // until some plants are visible
    Dict before = meadow.map->decorations()->toSave();
    // These two make sure that the comparison below means something: there are many plants, and
    // some have already begun to show.
    REQUIRE(meadow.plants().size() > 20);
    REQUIRE(meadow.share() > 0);
    meadow.map->deserialize(meadow.map->serialize());
    meadow.steps(20);
    CHECK(toText(meadow.map->decorations()->toSave()) == toText(before));
}

TEST_CASE("every pattern of plants has a scene of its size, and can occur in a mine") {
    Game game;
    makeServices(game);
    std::set<std::string_view> scenes;
    // A scene may turn up under more than one biome, and the set counts it once. The 31 at the end
    // is thus the number of different scenes, and it changes when a pattern with a new scene is
    // added.
    for (auto biome : {"blue", "grey", "green", "yellow", "red"})
        for (auto& pattern : DecorPattern::of(biome)) {
            CAPTURE(pattern.scene);
            scenes.insert(pattern.scene);
            auto plant = makeScene<BorderDecoration>("content/map/decorations/" + std::string(pattern.scene));
            REQUIRE(plant);
            CHECK(plant->size() == Vec2(pattern.size() * TILE_SIZE));
            CHECK(plant->grid.x >= 2);
            plant->free();
            // Neighbouring corners of a pattern share two cells, which must be equal in both.
            Vec2i size = pattern.size();
            auto at = [&](int x, int y) { return pattern.columns[size_t(x)][size_t(y)]; };
            // The bits go clockwise round the 2 by 2 cells of a corner: 1 is top left, 2 top
            // right, 4 bottom right and 8 bottom left. If a corner is 12, so 4 and 8, its right
            // neighbour must have 8 set and 1 clear.
            auto bit = [](int layout, int cell) { return bool(layout & cell); };
            for (int x = 0; x < size.x; ++x)
                for (int y = 0; y < size.y; ++y) {
                    if (x > 0)
                        CHECK((bit(at(x - 1, y), 2) == bit(at(x, y), 1) &&
                               bit(at(x - 1, y), 4) == bit(at(x, y), 8)));
                    if (y > 0)
                        CHECK((bit(at(x, y - 1), 8) == bit(at(x, y), 1) &&
                               bit(at(x, y - 1), 4) == bit(at(x, y), 2)));
                }
        }
    CHECK(scenes.size() == 31);
}

TEST_CASE("plants show little by little, never where a Tarrow is near") {
    Meadow meadow(Meadow::galleries(12, 60));
    // Sets the mine up anew and reveals all halls, as if players had dug them.
    meadow.map->init();
    meadow.map->tileCoordsToReveal = meadow.map->getTileData().getRevealedCells();
    meadow.map->floodRevealTiles();
    meadow.steps(1);
    CHECK(meadow.plants().empty());
    meadow.endWave();
    REQUIRE(meadow.plants().size() > 500);
    // The plants exist right after the wave but are all hidden. About 23 percent show after 5.1
    // seconds, and the margin of 0.05 leaves room for chance.
    CHECK(meadow.share() == 0);
    meadow.seconds(5.1);
    CHECK(std::abs(meadow.share() - 0.23) < 0.05);

    auto tarrow = meadow.root()->add(make<Tarrow>());
    tarrow->playerId = "player1";
    // Row 9 is the fifth hall and column 30 its middle, so there are plants on both sides of the
    // Tarrow.
    tarrow->setPosition(meadow.map->getTilePos({30, 9}));
    Tarrows->registerTarrow(tarrow);
    auto near = [&] {
        auto all = meadow.plants();
        return std::ranges::count_if(all, [&](auto plant) {
            return plant->isVisible() && plant->globalPosition().distanceTo(tarrow->globalPosition()) < 350;
        });
    };
    auto before = near();
    for (int i = 0; i < 4; ++i) meadow.endWave();
    meadow.seconds(5.1);
    // Four more waves bring nothing new into view within 350 of the Tarrow. Once it is far away
    // the share can rise to about 52 percent.
    CHECK(near() == before);
    tarrow->setPosition({-9999, 0});
    meadow.seconds(5.1);
    CHECK(std::abs(meadow.share() - 0.52) < 0.05);
}

TEST_CASE("plants fill a hidden cave, crumble with their rock, and grow again after a wave") {
    Meadow meadow({"########", "#......#", "#......#", "########"});
    auto deco = meadow.map->decorations();
    // No wave has ended yet: the cave is still hidden from the players, so its plants are there at
    // once and in full.
    CHECK(meadow.share() == 1);
    Vec2i floor{3, 2};
    REQUIRE(deco->at(floor));
    meadow.map->getTile({3, 3})->hit({0, 1}, 1000, "team1");
    meadow.steps(3);
    // A plant's place is the top left of 2 by 2 cells. The broken tile {3, 3} therefore belongs to
    // the corners {3, 2} and {2, 2}, and both lose their plants.
    CHECK(!deco->at(floor));
    CHECK(!deco->at({2, 2}));
    CHECK(meadow.map->descendant("Dissolve*"));
    meadow.endWave();
    CHECK(deco->at({2, 2}));
    deco->markTileUndecoratable({2, 2});
    meadow.steps(2);
    meadow.endWave();
    CHECK(!deco->at({2, 2}));
    meadow.seconds(3);
    CHECK(!meadow.map->descendant("Dissolve*"));
}

TEST_CASE("the same seed grows the same plants; nothing grows where two kinds of layers meet") {
    auto look = [] {
        Meadow meadow({"##########", "#........#", "##########"}, {"green", "red"});
        for (int y : {0, 1}) CHECK(!meadow.map->decorations()->at({4, y}));
        // Each call builds its own mine, which is gone when the lambda returns, so the looks are
        // stored as values and not as pointers. The order of the plants counts in the comparison
        // too.
        std::vector<std::tuple<std::string, Vec2i, int, bool>> all;
        for (auto plant : meadow.plants())
            all.emplace_back(plant->scenePath(), plant->corner, plant->shownFrame(), plant->flipX);
        return all;
    };
    auto first = look();
    CHECK(first.size() > 2);
    CHECK(first == look());
}
