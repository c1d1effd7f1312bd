/*
 * Covers the walls with plants and lets them appear as waves pass. Changed corners are marked
 * dirty; the next frame removes plants that no longer fit and queues the corners, which are
 * planted in portions after a wave or all at once by runDecoration(). One map leads from each
 * covered corner to its plant and serves lookup, overlap tests and removal. The order of attempts
 * comes from the seed and the corner, so a save can name a plant by its corner and the number of
 * the attempt.
 */
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecoration.h"
#include "content/map/decorations/DecorPattern.h"
#include "engine/input/Input.h"
#include "engine/math/Shuffle.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"

REGISTER(BorderDecorations, c) {}

namespace {
constexpr double SECONDS_BETWEEN_CHECKS = 5;
constexpr double VISIBLE_DISTANCE = 350;
// Limits the work in each frame: after a wave thousands of corners may wait.
constexpr long CORNERS_PER_FRAME = 250;
constexpr Vec2i ENTRANCE_CORNERS[] = {{-1, -2}, {0, -2}, {-1, -1}, {0, -1}};

// Calls a function for each corner that a plant of this pattern covers, column by column.
template <class Call> void eachCorner(const DecorPattern& pattern, Vec2i topLeft, Call call) {
    Vec2i size = pattern.size();
    for (int x = 0; x < size.x; ++x)
        for (int y = 0; y < size.y; ++y) call(topLeft + Vec2i(x, y));
}
} // namespace

void BorderDecorations::onBuilt() { join("customStyle"); }

void BorderDecorations::init(const Corners& corners) {
    while (!children().empty()) children().back()->freeNow();
    // The children are gone by now, so the pointers to squares and plants must go as well.
    squares.clear();
    // Only the address is kept: the corners must outlive their use here, and later changes to them
    // show at once.
    borderSprites = &corners;
    decorativeOfTile.clear();
    dirtyTiles.clear();
    isDirty.clear();
    tilesToDecorate.clear();
    cornersOfRun.clear();
    tileCoordsUndecoratable = {std::begin(ENTRANCE_CORNERS), std::end(ENTRANCE_CORNERS)};
    // All plants share this material, so one change of palette or light reaches them all.
    look = Shared<Material>(*Material::load("content/map/decorations/plant"));
    updateStyleColor();
    if (auto map = ancestor<Map>()) map->mapReady.connect(this, &BorderDecorations::takeLight);
    for (auto& team : Level->teams)
        if (std::string key = team + ".monsters.wavepresent"; !Data->isListening(this, key))
            Data->listen(this, key);
}
void BorderDecorations::takeLight() { ancestor<Map>()->showIn(*look); }
void BorderDecorations::updateStyleColor() {
    // The style can change before init() has loaded the material.
    if (look) look->set("palette", Style->palette);
}

const BorderDecoration* BorderDecorations::at(Vec2i corner) const {
    auto found = decorativeOfTile.find(corner);
    return found == decorativeOfTile.end() ? nullptr : found->second;
}

// ---- changes of the walls ----

void BorderDecorations::markDirtyTile(Vec2i corner) {
    // The set keeps a corner from being listed twice; the list keeps the order of the marks, in
    // which the corners are planted later.
    if (isDirty.insert(corner).second) dirtyTiles.push_back(corner);
}
void BorderDecorations::markTileUndecoratable(Vec2i corner) {
    if (auto plant = decorativeOfTile.find(corner); plant != decorativeOfTile.end())
        removeDecorative(plant->second);
    // The removal above has marked this corner dirty. Being in this set, it is freed but not
    // queued for a new plant.
    tileCoordsUndecoratable.insert(corner);
}

void BorderDecorations::handleDirtyTiles() {
    // Collected first, as removing a plant marks corners and would change the list that the loop
    // is reading.
    std::vector<BorderDecoration*> misfits;
    for (Vec2i corner : dirtyTiles) {
        bool isKeptFree = tileCoordsUndecoratable.contains(corner);
        auto covered = decorativeOfTile.find(corner);
        // A plant that covers several dirty corners is listed once. It is passed to the test as
        // well, so that it doesn't count as an obstacle to itself.
        if (covered != decorativeOfTile.end() &&
            std::ranges::find(misfits, covered->second) == misfits.end() &&
            (isKeptFree ||
             !doesDecorativeFit(*covered->second->pattern, covered->second->corner, covered->second)))
            misfits.push_back(covered->second);
        if (!isKeptFree) tilesToDecorate.push_back(corner);
    }
    // Must be emptied before the removals: these mark the freed corners, which then wait for the
    // next frame.
    dirtyTiles.clear();
    isDirty.clear();
    for (auto plant : misfits) removeDecorative(plant);
}

void BorderDecorations::removeDecorative(BorderDecoration* decorative) {
    eachCorner(*decorative->pattern, decorative->corner, [&](Vec2i corner) {
        decorativeOfTile.erase(corner);
        markDirtyTile(corner);
    });
    // Comes last, since the loop still needs the plant's pattern and corner.
    decorative->dissolve();
}

// ---- new plants ----

bool BorderDecorations::doesDecorativeFit(const DecorPattern& pattern, Vec2i topLeft,
                                          const BorderDecoration* decorative, std::string_view biome) const {
    for (size_t x = 0; x < pattern.columns.size(); ++x)
        for (size_t y = 0; y < pattern.columns[x].size(); ++y) {
            int wanted = pattern.columns[x][y];
            Vec2i corner = topLeft + Vec2i(int(x), int(y));
            // Such a corner passes before the tests for blocked and occupied corners, so a pattern
            // may reach across them there.
            if (wanted == DecorPattern::ANY) continue;
            if (tileCoordsUndecoratable.contains(corner)) return false;
            if (auto other = at(corner); other && other != decorative) return false;
            // A corner without an entry has no wall and fits only OPEN. With an entry, the layout
            // must be the same, and the biome too if one is given.
            auto border = borderSprites->find(corner);
            if (border == borderSprites->end()
                    ? wanted != DecorPattern::OPEN
                    : border->second.layout != wanted || (!biome.empty() && border->second.biome != biome))
                return false;
        }
    return true;
}

void BorderDecorations::runDecoration() { applyDecoratives(std::exchange(tilesToDecorate, {})); }
void BorderDecorations::decorateSome() {
    // 600 waiting corners take three frames: 250, 250 and 100.
    auto end = cornersOfRun.begin() + std::min<long>(CORNERS_PER_FRAME, long(cornersOfRun.size()));
    applyDecoratives({cornersOfRun.begin(), end});
    cornersOfRun.erase(cornersOfRun.begin(), end);
}

// Corners where nothing fits are dropped; they get another chance only when they are marked dirty
// again.
std::vector<BorderDecoration*> BorderDecorations::applyDecoratives(std::vector<Vec2i> corners) {
    std::vector<BorderDecoration*> placed;
    for (Vec2i corner : corners)
        if (auto plant = decorate(corner)) placed.push_back(plant);
    return placed;
}

// Tries the patterns in an order drawn from the seed and the corner, so that all peers place the same plant.
// `knownWay` comes from a save: the number of the only placement to try. 0: tries all.
BorderDecoration* BorderDecorations::decorate(Vec2i corner, const std::string& knownBiome, int knownWay) {
    auto border = borderSprites->find(corner);
    // A saved placement skips these tests, so `border` may be the end of the map. The code below
    // reads it only when `knownWay` is 0.
    if (!knownWay &&
        (border == borderSprites->end() || at(corner) || tileCoordsUndecoratable.contains(corner)))
        return nullptr;
    const std::string& biome = knownWay ? knownBiome : border->second.biome;
    // Blocked for good, and before the attempts: only a pattern with ANY at this corner can still
    // cover it.
    if (biome == Corner::MIXED) tileCoordsUndecoratable.insert(corner);

    std::vector<const DecorPattern*> patterns;
    for (auto& pattern : DecorPattern::of(biome)) patterns.push_back(&pattern);
    Random dice{uint64_t(Level->levelSeed) + hashOf(corner)};
    shuffle(patterns, dice);
    // Counts each position of each pattern, also those that are skipped, so the number doesn't
    // depend on the walls. If the first pattern is 2 wide and 3 high, it has 1 to 6, with x = 1, y
    // = 0 as number 4, and the second starts at 7. Other patterns or sizes would give saved
    // numbers another meaning.
    int way = 0;
    for (auto pattern : patterns)
        for (int x = 0; x < pattern->size().x; ++x)
            for (int y = 0; y < pattern->size().y; ++y) {
                int wanted = pattern->columns[size_t(x)][size_t(y)];
                if (++way != knownWay && knownWay) continue;
                if (!knownWay && wanted != DecorPattern::ANY && wanted != border->second.layout)
                    continue; // most placements fail here
                // Shifts the pattern so that its cell (x, y) lies on the corner.
                Vec2i topLeft = corner - Vec2i(x, y);
                if (!doesDecorativeFit(*pattern, topLeft, nullptr, knownWay ? "" : biome)) continue;
                auto made = plant(*pattern, topLeft, dice);
                if (made) made->root = corner, made->way = way, made->biome = biome;
                return made;
            }
    return nullptr;
}

BorderDecoration* BorderDecorations::plant(const DecorPattern& pattern, Vec2i corner, Random& dice) {
    auto made = makeScene<BorderDecoration>("content/map/decorations/" + std::string(pattern.scene));
    if (!made) return nullptr;
    made->pattern = &pattern;
    made->corner = corner;
    // The middle of the covered corners, where corner n has its centre at n tiles. From corner (4,
    // 2), a pattern 2 wide and 1 high has its middle at 4.5 and 2 tiles.
    Vec2 place = (Vec2(corner) + Vec2(pattern.size()) / 2) * TILE_SIZE - Vec2(TILE_SIZE, TILE_SIZE) / 2;
    Node2D* square = squareOf(corner);
    made->setPosition(place - square->position());
    made->setMaterial(look);
    // Mirrors the scene's own offset, so it has to happen before init() adds the random shift.
    if (pattern.flipped) made->flipH();
    square->add(made);
    // Continues with the dice that shuffled the patterns. Failed attempts draw nothing, so a plant
    // from a save gets the same look again.
    made->init(dice);
    eachCorner(pattern, corner, [&](Vec2i covered) { decorativeOfTile[covered] = made; });
    return made;
}

Node2D* BorderDecorations::squareOf(Vec2i corner) {
    // OVERHANG_CELLS: how far plants may reach out of their square
    constexpr int SQUARE_CELLS = 16, OVERHANG_CELLS = 5;
    // Rounds down also below zero: corner (20, -1) belongs to square (1, -1), not (1, 0).
    Vec2 number = (Vec2(corner) / SQUARE_CELLS).floor();
    Node2D*& square = squares[{int(number.x), int(number.y)}];
    if (!square) {
        square = add(make<Node2D>());
        // Squares are placed by their middle: number 1 has it at 24 tiles, and its reach is 8 + 5
        // = 13 tiles to each side.
        square->setPosition((number + Vec2(0.5, 0.5)) * SQUARE_CELLS * TILE_SIZE);
        square->setDrawReach((SQUARE_CELLS / 2 + OVERHANG_CELLS) * TILE_SIZE);
    }
    return square;
}

// ---- growth ----

void BorderDecorations::propertyChanged(const std::string&, const Value&, const Value& isWavePresent) {
    // Only the end of a wave counts. Values that change while a save is loading must not let
    // plants grow.
    if (bool(isWavePresent) || SaveGame->currentLoadingSavegame) return;
    grow();
    // Appended, because corners from the wave before may still be waiting.
    cornersOfRun.insert(cornersOfRun.end(), tilesToDecorate.begin(), tilesToDecorate.end());
    tilesToDecorate.clear();
}

// Saves the plants by the biome that they were chosen for, as their corner may have another biome by now.
// Each plant takes two entries: its `root`, and a pair of numbers: its `way` (for both see
// BorderDecoration.h), and how many waves it has grown (-1: it is visible).
Dict BorderDecorations::toSave() const {
    std::map<std::string, List> plants;
    for (auto& [number, square] : squares)
        for (auto& child : square->children())
            if (auto plant = as<BorderDecoration>(child.get()); plant && !plant->isDying()) {
                // Both entries must be pushed together and in this order, as restore() reads them
                // in pairs.
                plants[plant->biome].push(plant->root);
                plants[plant->biome].push(Vec2i(plant->way, plant->isVisible() ? -1 : plant->waves));
            }
    Dict all;
    for (auto& [biome, cells] : plants) all.set(biome, cells);
    return all;
}
void BorderDecorations::restore(const Dict& plants) {
    for (auto& [biome, saved] : plants) {
        List cells = saved.list();
        // A last entry without a partner is ignored.
        for (size_t i = 0; i + 1 < cells.size(); i += 2) {
            Vec2i state = cells[i + 1].cell();
            // 0 would make decorate() try all placements, so only positive numbers are passed on.
            auto plant = state.x > 0 ? decorate(cells[i].cell(), biome.text(), state.x) : nullptr;
            if (!plant) continue;
            plant->waves = std::max(0, state.y);
            if (state.y < 0) plant->makeVisible();
        }
    }
}

void BorderDecorations::grow() {
    // Plants that have become visible have left this group and no longer count waves.
    tree().each<BorderDecoration>("growing_decorations", [](auto& plant) { plant.progress(); });
}

void BorderDecorations::frame(double dt) {
    if (GameWorld->devMode && input().justPressed("f4")) grow();
    // Misfits go before new plants are tried, so that they don't block the corners.
    if (!dirtyTiles.empty()) handleDirtyTiles();
    if (!cornersOfRun.empty()) decorateSome();
    if ((processDecoCooldown -= dt) > 0) return;
    processDecoCooldown = SECONDS_BETWEEN_CHECKS;
    showGrown();
}

void BorderDecorations::showGrown() {
    tree().each<BorderDecoration>("growing_decorations", [](auto& plant) {
        // At first a plant shows if its threshold is below 0.3, after one wave if it is below
        // 0.4125 (1.2 - 0.9 * 0.875). A grown plant with a Tarrow near stays in the group and is
        // asked again at the next check; without any Tarrow it appears at once.
        if (!plant.isGrown()) return;
        Tarrow* nearest = Tarrows->getClosestTarrow(plant.globalPosition());
        if (!nearest || nearest->globalPosition().distanceTo(plant.globalPosition()) >= VISIBLE_DISTANCE)
            plant.makeVisible();
    });
}
