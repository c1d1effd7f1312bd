// Places chambers and caves in the mine.
#include "content/caves/Cave.h"
#include "content/map/Map.h"
#include "content/map/chamber/Chamber.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/tile/Tiles.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "systems/Const.h"
#include "systems/logger/Logger.h"

namespace {
using Text = std::string_view;

// The scene for each key of chamberPlacements. Chambers from saves and packets must have one of these scenes.
constexpr std::pair<Text, Text> CHAMBER_SCENES[] = {
    {"3", "content/map/chamber/gadget/GadgetChamber"},
    {"4", "content/map/chamber/relic/RelicChamber"},
    {"6", "content/map/chamber/relicswitch/RelicSwitchChamber"},
    {"7", "content/map/chamber/supplement/PowerCoreChamber"},
    {"skin3", "content/map/chamber/gift/GiftChamber"},
    {"pet7", "content/map/chamber/gift/GiftChamber"},
    {"followeye", "content/map/decorations/ornaments/FollowEye"},
};
Text sceneFor(Text key) {
    for (auto& [known, scene] : CHAMBER_SCENES)
        if (known == key) return scene;
    return {};
}
constexpr int LARGEST_LANDMARK = 32; // cells in each direction
} // namespace

void Map::addChambers() {
    for (auto& [key, places] : chamberPlacements) {
        Text scene = sceneFor(key);
        if (scene.empty()) {
            Logger->warn("Could not find scene for chamber " + key);
            continue;
        }
        for (Vec2i place : places)
            if (Chamber* chamber = addChamber(place, scene)) chamber->setContent(key);
    }
}

// Adds a chamber. Its solid cells become tiles of its kind; its open cells stay open.
Chamber* Map::addChamber(Vec2i coord, std::string_view scene) {
    bool known = std::ranges::any_of(CHAMBER_SCENES, [&](auto& entry) { return entry.second == scene; });
    Chamber* chamber = known && sceneExists(scene) ? makeScene<Chamber>(scene) : nullptr;
    if (!chamber) {
        Logger->warn("no chamber: " + std::string(scene), "Map.addChamber");
        return nullptr;
    }
    if (!addLandmark(coord, chamber)) return nullptr;
    for (Vec2i offset : chamber->tileCoords) {
        Vec2i cell = coord + offset;
        if (tileData.getResourcev(cell) < 0) continue;
        addTileDestroyedListener(chamber, cell);
        tileData.setResourcev(cell, chamber->getTileType());
    }
    return chamber;
}

void Map::addCaves() {
    for (auto& [id, places] : cavePlacements) {
        std::string scene = Cave::sceneOf(id);
        if (scene.empty()) {
            Logger->warn("Could not find scene for caveId " + id);
            continue;
        }
        for (Vec2i place : places)
            if (auto cave = makeScene<Cave>(scene)) {
                cave->updateUsedTileCoords();
                addLandmark(place, cave);
            }
    }
}

bool Map::addLandmark(Vec2i coord, Landmark* landmark) {
    Recti mine = tileData.getUsedRect();
    if (!mine.grown(LARGEST_LANDMARK).contains(coord)) { // the landmark's corner may lie outside the mine
        Logger->warn("a landmark outside the mine", "Map.addLandmark", coord);
        landmark->free();
        return false;
    }
    landmark->place(coord);
    std::vector<Vec2i> cells;
    for (Vec2i offset : landmark->tileCoords) cells.push_back(coord + offset);

    // All cells of a landmark get the same layer: the first one found, as its corner may lie outside the
    // mine.
    int layer = tileData.getBiomev(coord);
    for (Vec2i cell : cells)
        if (layer < 0) layer = tileData.getBiomev(cell);
    layer = std::max(layer, 0);
    for (Vec2i cell : cells) {
        addTileRevealedListener(landmark, cell);
        tileData.setBiomev(cell, layer);
        tileData.setHardnessv(
            cell, clamp(tileData.getHardnessv(cell), int(HARDNESS_VERY_SOFT), int(HARDNESS_VERY_HARD)));
        borderDeco->markTileUndecoratable(cell);
        landmarkCoords.insert(cell);
    }
    for (Vec2i cell : cells)
        for (Vec2i offset : CONST.DIRECTIONS_AND_DIAGONALS) {
            Vec2i beside = cell + offset;
            if (tileData.getBiomev(beside) >= 0 || std::ranges::find(cells, beside) != cells.end()) continue;
            tileData.setBiomev(beside, layer);
            tileData.setResourcev(beside, TILE_BORDER);
            tileData.setHardnessv(beside, HARDNESS_INDESTRUCTIBLE);
        }

    // The name contains the place, so that it is the same on all peers.
    std::string place = std::to_string(coord.x) + "_" + std::to_string(coord.y);
    landmark->setName(std::string(landmark->classInfo().name) + "_" + place);
    if (GameWorld->devMode) Logger->info("placed " + landmark->name() + " at " + place);
    tilesNode->add(landmark);
    return true;
}
