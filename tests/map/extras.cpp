// Things to see in and above the mine besides rock and ore.
#include "content/kolv/Kolv.h"
#include "content/map/CentralMarker.h"
#include "content/map/Map.h"
#include "content/map/Parallaxer.h"
#include "content/map/border/OreEdge.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/TileBreak.h"
#include "content/supplements/electrified_surface/ElectrifiedSurfaceSupplement.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"
#include "tests/render/Pictures.h"

TEST_CASE("the centre line comes with its upgrade, sparks on the hull with a wave, and drips below water") {
    Night night;
    night.start();
    Map* map = Level->map;
    auto line = map->child<CentralMarker>("Team1CentralMarker");
    CHECK(!line->isVisible());
    // This player registers after the centre line exists, so the upgrade below reaches the line
    // through a tarrow that came later.
    auto late = map->add(make<Tarrow>());
    late->playerId = "player7", late->techId = "tarrow2", late->teamId = "team1";
    Tarrows->registerTarrow(late);
    Data->apply("player7.tarrow2.bundlecentralmarker", true);
    CHECK(line->isVisible());
    CHECK(line->length() > 12 * TILE_SIZE);
    CHECK(!map->child<CentralMarker>("Team2CentralMarker")->isVisible()); // the second team has no Kolv

    // The upgrade alone shows the node, but its emitter stays off. It runs while the wave flag is
    // set and stops as soon as the flag is cleared, with no step in between.
    auto sparks = Level->getKolv("team1")->child<ElectrifiedSurfaceSupplement>();
    auto emitter = sparks->child<Particles>();
    Data->apply("team1.kolv.electrifiedsurface", true);
    night.steps(1);
    CHECK(sparks->isVisible());
    CHECK(!emitter->isEmitting());
    Data->apply("team1.monsters.wavepresent", true);
    CHECK(emitter->isEmitting());
    // One step must move the emitter, so the sparks wander instead of coming from one spot.
    Vec2 before = emitter->globalPosition();
    night.steps(1);
    CHECK(emitter->globalPosition() != before);
    Data->apply("team1.monsters.wavepresent", false);
    CHECK(!emitter->isEmitting());

    for (int y : {0, 1}) map->revealTile(Vec2(0, y));
    // The tile turns to water while rock still lies below it, so it must not drip yet. The hit on
    // (0, 1) opens that cell, and the drips appear without a step.
    map->changeTileType(map->getTile({0, 0}), TILE_WATER);
    CHECK(!map->getTile({0, 0})->child("WaterDrips"));
    map->getTile({0, 1})->remoteHit({}, 100, "team1", "");
    CHECK(map->getTile({0, 0})->child("WaterDrips"));
}

TEST_CASE("near layers of a picture follow the camera, the last one stays") {
    Night night;
    night.start();
    auto cave = make<Parallaxer>();
    Node2D* layers[3];
    // The layers start at (5, 5) and not at the origin, so the test notices a parallax that
    // overwrites the layer's own place instead of adding to it.
    for (auto& layer : layers) cave->add(layer = make<Node2D>()), layer->setPosition({5, 5});
    cave->setPosition({300, 300});
    Level->map->add(cave);
    night.steps(2);
    double near = layers[0]->position().distanceTo({5, 5}), next = layers[1]->position().distanceTo({5, 5});
    CHECK(near > next);
    CHECK(next > 0);
    CHECK(layers[2]->position() == Vec2(5, 5));
    // Switching off puts the layers back at once, with no step in between.
    cave->disableParallax();
    CHECK(layers[0]->position() == Vec2(5, 5));
}

TEST_CASE("a tile that breaks out of sight throws no rubble, on either side") {
    Night night;
    night.start();
    night.seconds(3);
    Map& map = *Level->map;
    auto throws = [&](Vec2i cell) {
        auto bursts = [&] {
            return std::ranges::count_if(map.children(),
                                         [](auto& node) { return bool(as<TileBreakParticles>(node.get())); });
        };
        // Bursts of earlier calls may still be children of the map, so a new one shows as a higher
        // count, not as the presence of a burst.
        auto before = bursts();
        map.spawnTileBreakParticles(cell, map.getTilePos(cell), {0, 1}, "dirt", false, true);
        return bursts() > before;
    };
    CHECK(throws({0, 0}));
    CHECK(!throws({-80, 8}));
    CHECK(!throws({80, 8}));
}

TEST_CASE("the edge of an ore picture covers only the corners of cells with ore, in its layer's tint") {
    Drawing drawing;
    // The sheet holds two cells of 24 by 24, and only the right one is filled. With a grid of 2 by
    // 1, cell (1, 0) picks the white one.
    Image sheet(48, 24);
    sheet.fill({24, 0, 24, 24}, Colour::WHITE);
    auto layer = drawing.root()->add(make<Node2D>());
    layer->setTint({1, 0, 0});
    auto edge = layer->add(make<OreEdge>());
    edge->setTexture(Texture::of(sheet));
    edge->grid = {2, 1};
    edge->setCell({1, 0});
    edge->setPosition({100, 100});
    edge->quarters = 1 | 4; // the upper left and the lower right quarter
    Image shown = drawing.picture();
    // A cell of 24 pixels around (100, 100) covers the offsets -12 to 11. The upper left quarter
    // ends at -1 and the lower right begins at 0, so these are the outermost pixels of both.
    for (Vec2i beside : {Vec2i(-12, -12), Vec2i(-1, -1), Vec2i(0, 0), Vec2i(11, 11)})
        CHECK(shown.pixel(100 + beside.x, 100 + beside.y) == Colour(1, 0, 0));
    // The first two pixels lie in the quarters that are switched off, the other two just outside
    // the cell.
    for (Vec2i beside : {Vec2i(0, -1), Vec2i(-1, 0), Vec2i(-13, -13), Vec2i(12, 12)})
        CHECK(shown.pixel(100 + beside.x, 100 + beside.y).r < 0.9);
}
