// Chooses what a new mine contains: the biomes of its layers, chambers and caves.
#include "content/caves/Cave.h"
#include "content/map/Map.h"
#include "engine/math/Shuffle.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include <set>

namespace {
constexpr int GIFT_TRIES = 20;
constexpr size_t LEAST_GIFT_LAYER_CELLS = 50; // smaller layers never hide the Christmas gift
constexpr std::array<Vec2i, 4> GIFT_CELLS{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};

Random& chance() { return Program::current->random; }
bool hasEggs() { // whether the game has eggs, and pets to hatch from them
    return sceneExists(content::find(content::DROP_SCENES, "egg")) && !scenesIn("content/pets").empty();
}
// Whether the mode has rare caves: caves of the season, and nests with eggs.
bool hasRareCaves() { return bool(traitOf(Level->loadout->modeId, "rarecaves")); }
// The first kind of Tarrow in this run that has a special find in the given season, and the find.
std::pair<std::string, std::string> surpriseFor(std::string_view season) {
    for (auto& tarrow : Level->loadout->tarrows)
        if (auto find = traitOf(tarrow->tarrowId, season).text(); !find.empty())
            return {tarrow->tarrowId, find};
    return {};
}

// A temporary copy of a cave, to read the fields of its scene. None if the game doesn't have this cave.
Cave* trialCave(std::string_view id) {
    std::string scene = Cave::sceneOf(id);
    Cave* cave = scene.empty() ? nullptr : makeScene<Cave>(scene);
    if (cave) cave->updateUsedTileCoords();
    return cave;
}

// Shuffles cave ids. Caves that need a certain biome take part twice, so that they tend to come first:
// otherwise small mines would hardly ever have them.
std::vector<std::string> drawLots(std::vector<std::string> ids, Random& dice) {
    for (size_t i = ids.size(); i-- > 0;)
        if (Cave* cave = trialCave(ids[i])) {
            if (!cave->biome.empty()) ids.push_back(ids[i]);
            cave->free();
        }
    shuffle(ids, dice);
    std::vector<std::string> order;
    for (auto& id : ids)
        if (!holds(order, id)) order.push_back(id);
    return order;
}

struct CaveKind {
    std::string id;
    Cave* cave;
    int placed = 0;
};

// The ids of the caves that this run may have, in the order in which they are tried.
std::vector<std::string> caveIds(Random& dice) {
    std::vector<std::string> ids;
    if (hasRareCaves() && GameWorld->isPetUnlockable() && hasEggs()) ids.push_back("nest");
    if (GameWorld->useCustomCaveOrder && !GameWorld->customCaveOrder.empty())
        std::ranges::copy_if(GameWorld->customCaveOrder, std::back_inserter(ids),
                             [](auto& id) { return !content::find(content::CAVE_SCENES, id).empty(); });
    else {
        if (Data->has("world.allowed_caves"))
            for (auto& id : Data->of("world.allowed_caves").list()) ids.push_back(id.text());
        else
            for (auto& [id, scene] : content::CAVE_SCENES) ids.emplace_back(id);
        ids = drawLots(ids, dice);
    }
    auto first = [&](const std::string& id) { ids.insert(ids.begin(), id); };
    if (hasRareCaves()) {
        auto [tarrowId, cave] = surpriseFor("halloweencave");
        if (GameWorld->isHalloween && !cave.empty()) first(cave);
        if (GameWorld->isLunarNewYear && !holds(GameWorld->unlockedPets, "pet8")) first("lunar");
        if (Map::shouldGenerateVovidededCave()) first("vovideded");
    }
    if (teamsIn(Level->loadout->modeId) > 1) std::erase(ids, "scanner");
    return ids;
}

// A place in the layer where the whole cave lies in plain dirt. Of several random places it takes the one
// nearest to the shaft, as players hardly ever dig at the edge.
std::optional<Vec2i> roomFor(const Cave& cave, const MapData& grid, int layer, int minDistance,
                             Random& dice) {
    auto cells = grid.getBiomeCellsByIndex(layer);
    std::erase_if(cells, [&](Vec2i cell) {
        return std::abs(cell.x) < minDistance || !grid.isAreaFree(cell, cave.tileCoords);
    });
    if (!cells.empty()) {
        std::array<Vec2i, 3> draws;
        for (Vec2i& cell : draws) cell = dice.pick(cells);
        return std::ranges::min(draws, {}, [](Vec2i cell) { return std::abs(cell.x); });
    }
    Logger->error("failed to place cave", "Map.addCave",
                  Dict{{"biomeIndex", layer}, {"cave", cave.scenePath()}});
    return {};
}
} // namespace

// ---- layers ----

bool Map::shouldGenerateVovidededCave() {
    if (!GameWorld->isAprilFools || !hasRareCaves()) return false;
    auto modifiers =
        Level->loadout->modeConfig.get(Const::MODE_CONFIG_WORLDMODIFIERS).as<std::vector<std::string>>();
    return !holds(GameWorld->unlockedRunModifiers, "vovideded") || holds(modifiers, "worldmodifiervovideded");
}

// Chooses the biome of each layer, by the run's seed.
std::vector<std::string> Map::generateBiomes() {
    Random dice{uint64_t(Level->levelSeed)};
    std::vector<std::string> every, names{"grey"};
    for (auto& biome : BIOME_LIST) every.emplace_back(biome.name);
    auto add = [&](std::string first, std::string second, std::string third) {
        for (auto& name : {first, second, third}) names.push_back(name);
    };
    if (GameWorld->useCustomCaveOrder && !GameWorld->customCaveOrder.empty()) {
        for (auto& id : GameWorld->customCaveOrder)
            if (Cave* cave = content::find(content::CAVE_SCENES, id).empty() ? nullptr : trialCave(id)) {
                names.push_back(cave->biome.empty() ? dice.pick(every) : cave->biome);
                cave->free();
            }
    } else {
        if (shouldGenerateVovidededCave()) names.push_back("blue");
        if (dice.real() > 0.4)
            dice.real() > 0.5 ? add("green", "yellow", "red") : add("green", "red", "yellow");
        else if (dice.real() > 0.5)
            dice.real() > 0.2 ? add("yellow", "green", "red") : add("yellow", "red", "green");
        else
            dice.real() > 0.2 ? add("red", "green", "yellow") : add("red", "yellow", "green");
        names.insert(dice.real() > 0.25 ? names.end() : names.end() - 2, "blue");
    }

    auto available = every;
    for (int i = 0; i < 99; ++i) {
        std::string pick = available[dice.whole() % available.size()];
        if (pick == names.back() || (names.size() > 1 && pick == names[names.size() - 2])) continue;
        names.push_back(pick);
        std::erase(available, pick);
        if (!available.empty()) continue;
        available = every;
        std::erase(available, pick);
    }
    for (int i = 0; names.size() < 30 && i < 4; ++i) {
        auto more = every;
        shuffle(more, dice);
        names.insert(names.end(), more.begin(), more.end());
    }
    return names;
}

// ---- chambers ----

Placements Map::generateChamberPlacements(MapData& grid) {
    Placements placements;
    for (int id : {TILE_GADGET, TILE_RELIC, TILE_RELIC_SWITCH, TILE_SUPPLEMENT})
        placements[std::to_string(id)] = getResourceClusterTopLeft(id, grid);

    auto owns = [](const std::string& tarrowId, const std::string& skin) {
        auto skins = GameWorld->unlockedSkins.find(tarrowId);
        return skins != GameWorld->unlockedSkins.end() && holds(skins->second, skin);
    };
    if (GameWorld->isChristmas && hasRareCaves()) {
        auto [tarrowId, skin] = surpriseFor("christmasskin");
        if (!skin.empty() && !owns(tarrowId, skin))
            addGiftChamber(skin, grid, placements);
        else if (!holds(GameWorld->unlockedPets, "pet7") && hasEggs())
            addGiftChamber("pet7", grid, placements);
    }
    if (GameWorld->isHalloween && sceneExists("content/map/decorations/ornaments/FollowEye"))
        placements["followeye"] = grid.getResourceCellsById(TILE_SAND);
    return placements;
}

// The upper left corner of each group of connected cells with this resource. The cells are marked, so that
// nothing else is placed there; chambers write their own kind into them later.
std::vector<Vec2i> Map::getResourceClusterTopLeft(int id, MapData& grid) {
    std::vector<Vec2i> corners;
    auto cells = grid.getResourceCellsById(id);
    for (auto source = cells.rbegin(); source != cells.rend(); ++source) {
        if (grid.getResourcev(*source) != id) continue; // the cell belongs to a group that has been handled
        Vec2i corner = *source;
        std::vector<Vec2i> open{*source};
        while (!open.empty()) {
            Vec2i cell = open.back();
            open.pop_back();
            if (grid.getResourcev(cell) != id) continue;
            grid.setResourcev(cell, TILE_DIRT_MARK_BLOCKED_FOR_CHAMBER);
            corner = corner.min(cell);
            for (Vec2i side : CONST.DIRECTIONS) open.push_back(cell + side);
        }
        corners.push_back(corner);
    }
    return corners;
}

void Map::addGiftChamber(const std::string& giftType, MapData& grid, Placements& placements) {
    auto& places = placements[giftType];
    std::vector<int> layers{3, 4, 5};
    shuffle(layers, chance());
    for (int layer : layers) {
        auto cells = grid.getBiomeCellsByIndex(layer);
        for (int i = 0; i < GIFT_TRIES && cells.size() >= LEAST_GIFT_LAYER_CELLS; ++i) {
            Vec2i corner = chance().pick(cells);
            if (!grid.isAreaFree(corner, GIFT_CELLS)) continue;
            for (Vec2i cell : GIFT_CELLS)
                grid.setResourcev(corner + cell, TILE_DIRT_MARK_BLOCKED_FOR_CHAMBER);
            return places.push_back(corner);
        }
    }
}

// ---- caves ----

// Distributes caves over the layers from the top down. Each layer takes the first caves that suit it; once
// all caves have been used, the list starts again.
Placements Map::generateCaves(MapData& grid, const std::vector<std::string>& biomes) {
    Random dice{uint64_t(Level->levelSeed)};
    int minDistance = int(Data->ofOr("world.min_cave_distance_to_center", 10).whole());
    int64_t mostInLayer = Data->ofOr("world.max_caves_per_biome", 1).whole();
    std::set<int> ironLayers;
    for (Vec2i cell : grid.getResourceCellsById(TILE_IRON)) ironLayers.insert(grid.getBiomev(cell));
    int layers = int(ironLayers.size());

    std::vector<CaveKind> kinds;
    for (auto& id : caveIds(dice))
        if (Cave* cave = trialCave(id)) kinds.push_back({id, cave});

    Placements placements;
    std::vector<CaveKind*> waiting;
    for (int layer = 0; layer < layers; ++layer) {
        if (waiting.empty())
            for (auto& kind : kinds) waiting.push_back(&kind);
        std::string biome = layer < int(biomes.size()) ? biomes[size_t(layer)] : "";
        int64_t allowed = mostInLayer;
        for (CaveKind* kind : std::vector(waiting)) {
            if (allowed <= 0) break;
            if (kind->placed >= kind->cave->maxCount || !kind->cave->fits(layer, layers, biome)) continue;
            std::erase(waiting, kind);
            ++kind->placed;
            --allowed;
            auto corner = roomFor(*kind->cave, grid, layer, minDistance, chance());
            if (!corner) continue;
            placements[kind->id].push_back(*corner);
            for (Vec2i cell : kind->cave->tileCoords) grid.clearResource(*corner + cell);
        }
    }
    for (auto& kind : kinds) kind.cave->free();
    return placements;
}

void Map::addCave(Random& dice, Cave* cave, int biomeIndex, int minDistanceToCenter) {
    cave->updateUsedTileCoords();
    auto corner = roomFor(*cave, tileData, biomeIndex, minDistanceToCenter, dice);
    if (!corner) return;
    addLandmark(*corner, cave);
    for (Vec2i cell : cave->tileCoords) tileData.clearResource(*corner + cell);
}
