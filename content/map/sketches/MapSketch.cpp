/*
 * Turns rows of letters into a working map as soon as the node is ready. The rows become tile
 * data, the map is set up from them, chambers and caves are placed, and only then are cells
 * revealed and lamps added. Plants follow after a short delay, and a camera is fitted to the
 * drawing. The map is also stored in the shared Level, from which the plants step reads it later.
 */
#include "content/map/sketches/MapSketch.h"
#include "content/caves/Cave.h"
#include "content/map/chamber/Chamber.h"
#include "content/map/decorations/BorderDecoration.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/drops/Drops.h"
#include "content/shared/LightLineOfSight.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"

REGISTER(MapSketch, c) {
    c.field("biomes", &MapSketch::biomes)
        .field("rows", &MapSketch::rows)
        .field("lamps", &MapSketch::lamps)
        .field("chambers", &MapSketch::chambers)
        .field("isGrown", &MapSketch::isGrown);
}

MapData MapSketch::drawn() const {
    MapData grid;
    // The first row sets the width: shorter rows are filled up with rock, and longer ones are cut
    // off.
    int height = int(rows.size()), width = height ? int(rows[0].size()) : 0;
    for (int y = -1; y <= height; ++y)
        for (int x = -1; x <= width; ++x) {
            bool isRim = y < 0 || x < 0 || y == height || x == width;
            // The rim test must come first, since it keeps -1 and the row past the end from being
            // used as an index.
            bool isOpen = !isRim && x < int(rows[size_t(y)].size()) && rows[size_t(y)][size_t(x)] == '.';
            // With two biomes and a width of 9, x = 4 gives 8 / 9 = 0 and x = 5 gives 10 / 9 = 1.
            // The rim at x = 9 would give 2, so it is clamped to the last biome.
            grid.setBiomev({x, y},
                           clamp(x * int(biomes.size()) / std::max(width, 1), 0, int(biomes.size()) - 1));
            grid.setHardnessv({x, y}, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
            grid.setResourcev({x, y}, isRim ? TILE_BORDER : isOpen ? TILE_EMPTY : TILE_DIRT_START);
        }
    return grid;
}

void MapSketch::onReady() {
    // A fixed seed, so that tiles choose the same pictures each time the sketch is shown.
    Level->levelSeed = 7;
    GameWorld->prepareCleanData();
    auto map = add(makeScene<Map>("content/map/Map"));
    Level->map = map;
    Level->drops = as<Drops>(map->dropSystem);
    map->biomes = biomes;
    map->setTileData(drawn());
    map->init();
    addChambers(*map);
    map->revealInitialState();
    map->tileCoordsToReveal = map->getTileData().getRevealedCells();
    map->floodRevealTiles();
    addLamps(*map);
    if (isGrown) after(0.2, [this] { showPlants(); });

    Vec2i size = rows.empty() ? Vec2i(1, 1) : Vec2i(int(rows[0].size()), int(rows.size()));
    auto camera = add(make<Camera>());
    camera->setPosition((map->getTilePos({0, 0}) + map->getTilePos(size - Vec2i(1, 1))) / 2);
    // One extra tile leaves half a tile of margin on each side. The smaller ratio wins, so that
    // both width and height fit.
    double zoom = std::min(1920.0 / ((size.x + 1) * TILE_SIZE), 1080.0 / ((size.y + 1) * TILE_SIZE));
    camera->setZoom({zoom, zoom});
}

void MapSketch::addChambers(Map& map) const {
    for (auto& entry : chambers) {
        List told = entry.list();
        auto corner = told[1].as<Vec2i>();
        // An entry is tried as a cave first; if the scene is not one, it is treated as a chamber.
        if (auto cave = makeScene<Cave>(told[0].text())) {
            cave->updateUsedTileCoords();
            // A cave's state is optional, and is applied only once the map has accepted the cave.
            if (map.addLandmark(corner, cave) && told.size() > 2) cave->deserialize(told[2].dict());
            continue;
        }
        auto state = Chamber::State(told[2].as<int>());
        auto chamber = map.addChamber(corner, told[0].text());
        if (!chamber) continue;
        chamber->currentState = state;
        // Only states before OPEN get a cover; from OPEN on, an empty one is passed.
        chamber->restore(state < Chamber::OPEN ? chamber->cover() : Chamber::Cover());
    }
}

void MapSketch::showPlants() {
    Level->map->decorations()->runDecoration();
    tree().each<BorderDecoration>("growing_decorations", [](auto& plant) { plant.makeVisible(); });
}

void MapSketch::addLamps(Map& map) const {
    for (Vec2i cell : lamps) {
        auto lamp = make<LightLineOfSight>();
        lamp->lightSize = 128;
        lamp->lightFlickerStrength = 0.3;
        lamp->setPosition(map.getTilePos(cell));
        map.add(lamp);
    }
}
