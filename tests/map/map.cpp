// The mine as players find it: which cells are visible, how tiles break, and what falls out of them.
#include "content/map/Map.h"
#include "content/gadgets/ShaftFrame.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Services.h"
#include "systems/data/Data.h"
#include "tests/Game.h"

namespace {
// A block of dirt below one open entrance. Tests put other things into it.
struct Mine {
    Map* map;

    // The cells in `ore` replace dirt after the block is laid. A size of (12, 8) gives x from -6
    // to 6 and y from -1 to 7, where the outermost cells are border that can't be dug.
    explicit Mine(Program& program, std::initializer_list<std::pair<Vec2i, int>> ore = {},
                  Vec2i size = {12, 8}) {
        // The data is cleared before the map exists, so what the map writes while it is built
        // stays.
        GameWorld->prepareCleanData();
        MapData grid;
        auto put = [&](Vec2i cell, int hardness, int resource) {
            grid.setBiomev(cell, 0);
            grid.setHardnessv(cell, hardness);
            grid.setResourcev(cell, resource);
        };
        for (int y = -1; y < size.y; ++y)
            for (int x = -size.x / 2; x <= size.x / 2; ++x) {
                bool border = y == -1 || y == size.y - 1 || std::abs(x) == size.x / 2;
                put({x, y}, border ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT,
                    border ? TILE_BORDER : TILE_DIRT_START);
            }
        // The entrance comes after the block because (0, -1) was laid as border and has to be
        // overwritten.
        put({0, -1}, HARDNESS_SOFT, TILE_EMPTY);
        put({0, -2}, HARDNESS_SOFT, TILE_EMPTY);
        for (auto& [cell, resource] : ore) put(cell, HARDNESS_SOFT, resource);
        map = makeScene<Map>("content/map/Map");
        program.root()->add(map);
        // init() builds from the biomes and the grid, so both must be set before it. The first
        // cells can be revealed only after that.
        map->biomes = Map::generateBiomes();
        map->setTileData(grid);
        map->init();
        map->revealInitialState();
    }
    void dig(Program& program, Vec2i cell) {
        Tile* tile = map->getTile(cell);
        REQUIRE(tile);
        // Full damage breaks the tile even if it was hit before. The frames afterwards let the map
        // finish the break and reveal the neighbours.
        tile->hit({0, 1}, tile->maxHealth, "team1");
        for (int i = 0; i < 3; ++i) program.frame(STEP);
    }
    size_t tiles() const {
        size_t count = 0;
        // The window reaches from -40 to 39 sideways and from -2 to 39 downwards. A mine that is
        // larger would be counted in part.
        for (int y = -2; y < 40; ++y)
            for (int x = -40; x < 40; ++x) count += map->isRevealed({x, y});
        return count;
    }
};

// Counts the calls that a listener gets from the map. It is a node too, so it lives in the tree.
struct Ear : Node, TileDestroyedListener {
    NODE(Ear, Node)
public:
    int heard = 0;
    void tileDestroyed(Vec2i) override { ++heard; }
};
REGISTER(Ear, c) {}
} // namespace

TEST_CASE("a fresh mine shows its entrance; a dug tile shows what lies behind") {
    tests::Game game;
    makeServices(game);
    Mine mine(game);
    CHECK(mine.tiles() == 3);
    CHECK(mine.map->getTile({0, 0})->type == "dirt");
    CHECK(mine.map->getTile({1, -1})->type == "border");

    auto ear = game.root()->add(make<Ear>());
    mine.map->addTileDestroyedListener(ear, {0, 0});
    mine.dig(game, {0, 0});
    // Revealed means a tile that can be seen. A dug cell has no tile any more, so it is empty
    // instead of revealed.
    CHECK(!mine.map->isRevealed({0, 0}));
    CHECK(mine.map->isTileEmpty({0, 0}));
    CHECK(mine.map->isRevealed({0, 1}));
    CHECK(mine.map->isRevealed({1, 0}));
    CHECK(Data->whole("map.tilesDestroyed") == 1);
    CHECK(ear->heard == 2); // once for the broken tile, once for the cells that it revealed
    auto path = mine.map->findPath(mine.map->getTilePos({0, 0}), mine.map->getTilePos({0, -1}), "team1");
    REQUIRE(path);
    // The path counts the start and the goal: two cells that touch.
    CHECK(path->size() == 2);
}

TEST_CASE("ore tiles give as many drops as their richness promises, over the whole mine") {
    tests::Game game;
    makeServices(game);
    MapData none;
    // With x from -15 to 15 and y down to 29, the ten by ten field of ore keeps clear of the
    // border.
    Mine mine(game, {}, {30, 30});
    int before = int(game.errors.size());
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 10; ++x) {
            // Growing may leave another type than iron, so the type is then forced. The tile is
            // looked up again after each change rather than kept.
            mine.map->growTile({x, y}, TILE_IRON);
            if (Tile* tile = mine.map->getTile({x, y}); tile->type != "iron")
                mine.map->changeTileType(tile, TILE_IRON);
            mine.map->getTile({x, y})->richness = 2;
            // The digging goes row by row from the entrance, so each tile has been revealed by one
            // dug before.
            mine.dig(game, {x, y});
            if (x + y == 0) CHECK(GameWorld->runStats["team1.resources_mined"].real() == 2);
        }
    // 100 tiles of richness 2 make 200 drops, times the modifier for iron, or 1 if there is none.
    // Single tiles may round, but over the whole mine the sum may be off by no more than 2.
    double promised = 200 * Data->ofOr("resourcemodifiers.richness.iron", 1.0).real();
    CHECK(std::abs(GameWorld->runStats["team1.resources_mined"].real() - promised) <= 2);
    CHECK(int(game.errors.size()) == before);
}

TEST_CASE("a tile limits the damage of one hit, and breaks if it was saved without health") {
    tests::Game game;
    makeServices(game);
    Mine mine(game);
    Tile* tile = mine.map->getTile({0, 0});
    // With a limit of a tenth, a hit of 1000 still leaves 90 percent of the health.
    tile->maxDamagePerHit = 0.1 * tile->maxHealth;
    tile->hit({0, 1}, 1000);
    CHECK(nearly(tile->relativeHealth(), 0.9));
    Dict saved = tile->serialize();
    // Such a tile could be left standing with nothing to destroy. The steps after loading must
    // break it without another hit.
    saved.set("health", 0);
    tile->deserialize(saved);
    game.steps(5);
    CHECK(!mine.map->isRevealed({0, 0}));
}

TEST_CASE("a lift opens the gap between two open parts of its shaft, and the mine stays closed around it") {
    tests::Game game;
    makeServices(game);
    // The shaft ends in an open cell at (0, 6), above the border in row 8.
    Mine mine(game, {{{0, 6}, TILE_EMPTY}}, {12, 9});
    // The grid is changed apart from the map and handed back, so the map has to be built and
    // revealed a second time.
    MapData grid = mine.map->getTileData();
    auto put = [&](Vec2i cell, int hardness, int resource) {
        grid.setHardnessv(cell, hardness);
        grid.setResourcev(cell, resource);
    };
    for (int y = 2; y <= 5; ++y) // the rim of a gap that is two cells high
        for (int x = -1; x <= 1; ++x) put({x, y}, HARDNESS_INDESTRUCTIBLE, TILE_BORDER);
    // The hollow must come after the rim, which covers the middle column too. From the top, that
    // column then has dirt at 0 and 1, border at 2, the gap at 3 and 4, border at 5 and the open
    // cell at 6.
    for (int y : {3, 4}) put({0, y}, -1, TILE_EMPTY), grid.setBiomev({0, y}, -1);
    mine.map->setTileData(grid);
    mine.map->init();
    mine.map->revealInitialState();
    auto shaft = makeScene<ShaftFrame>("content/gadgets/ShaftFrame");
    shaft->teamId = "team1";
    mine.map->add(shaft);

    mine.dig(game, {0, 0});
    mine.dig(game, {0, 1});
    // Digging stops at the border in row 2, yet the length runs from row 0 to row 6.
    CHECK(shaft->tileLength() == 7); // includes the open cells below
    game.steps(60 * 8);
    for (int y = 0; y <= 6; ++y) CHECK(mine.map->isTileEmpty({0, y}));
    // The lift may open the middle column but must leave the rim on both sides, and its tiles must
    // be there to be seen.
    for (int y = 2; y <= 5; ++y)
        for (int side : {-1, 1}) {
            REQUIRE(mine.map->getTile({side, y}));
            CHECK(mine.map->getTile({side, y})->type == "border");
        }
}

TEST_CASE("the state of a mine comes back from its save") {
    tests::Game game;
    makeServices(game);
    Mine mine(game, {{{1, 1}, TILE_WATER}, {{-3, 3}, TILE_EMPTY}, {{-3, 4}, TILE_EMPTY}});
    mine.dig(game, {0, 0});
    mine.dig(game, {0, 1});
    // One point of damage leaves the water tile standing with a health that differs from a fresh
    // one.
    mine.map->getTile({1, 1})->hit({1, 0}, 1);
    // cells inside the rock
    for (Vec2i found : {Vec2i(3, 5), Vec2i(-3, 3)}) mine.map->networkRevealTile(found);
    // These cells can't be reached from the entrance, so a mine that only repeats the digging
    // would miss them.
    REQUIRE(mine.map->isRevealed({3, 5}));
    REQUIRE(mine.map->isRevealed({-3, 5})); // the wall of a cave
    double health = mine.map->getTile({1, 1})->health;
    // This value doesn't follow from the type of the tile, so it has to travel with the tile's
    // state.
    mine.map->getTile({1, 0})->maxHealth = 77; // as with more players
    Dict saved = mine.map->serialize();
    MapData grid = mine.map->getTileData();

    auto second = makeScene<Map>("content/map/Map");
    game.root()->add(second);
    second->setTileData(grid);
    int ready = 0;
    // The counter is connected before init(), so a signal that comes too early would be counted as
    // well.
    second->mapReady.connect(second, [&] { ++ready; });
    SaveGame->currentLoadingSavegame = true; // the level builds the mine before the save is read
    second->init();
    // While a save is loading, init() leaves the mine unready. deserialize() completes it, and
    // mapReady comes once and not twice.
    CHECK(!second->isMapReady());
    second->deserialize(saved);
    SaveGame->currentLoadingSavegame = false;
    CHECK(ready == 1);
    CHECK(second->isRevealed({1, 1}));
    CHECK(second->getTile({1, 1})->health == health);
    CHECK(second->getTile({1, 1})->type == "water");
    CHECK(second->isTileEmpty({0, 1}));
    // Saving the loaded mine again must give the same data, which also covers fields that have no
    // check of their own here.
    CHECK(second->serialize() == mine.map->serialize());
    CHECK(second->getVisibleTileCoords() == mine.map->getVisibleTileCoords());

    // A client that joins builds the mine from its cells, then gets the state of its tiles.
    auto third = makeScene<Map>("content/map/Map");
    game.root()->add(third);
    third->biomes = mine.map->biomes;
    third->setTileData(grid);
    third->init();
    // The usual entrance is revealed first, then the state of the tiles adds what has been found
    // and dug since.
    third->revealInitialState();
    third->setTileStateData(mine.map->getTileStateData());
    CHECK(third->getVisibleTileCoords() == mine.map->getVisibleTileCoords());
    CHECK(third->isShown({3, 5}));
    CHECK(third->getTile({1, 1})->health == health);
    CHECK(third->getTile({1, 0})->maxHealth == 77);
}
