/*
 * Builds the drawn mine of a run from a grid and answers questions about its cells. setTileData()
 * supplies the grid; init() then clears what an earlier set-up left, sizes and places the layers,
 * paints the rock and emits mapReady once the mine is complete. The cell queries read tileData,
 * while drawing uses two further stores: the pictures that the shaders sample, and the ore
 * overlays kept for each corner in borderSprites. Changes to the pictures are collected first and
 * handed over by updateDirtyTextures().
 */
#include "content/map/Map.h"
#include "content/kolv/Kolv.h"
#include "content/map/CentralMarker.h"
#include "content/map/border/OreEdge.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "engine/input/Input.h"
#include "engine/math/Shuffle.h"
#include "engine/net/Limits.h"
#include "engine/render/Sprite.h"
#include "engine/render/TilePicture.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/Const.h"
#include "systems/achievements/Achievements.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Map, c) {
    c.remote("remoteRevealTile", &Map::remoteRevealTile, FromHost)
        .remote("setTileDamage", &Map::setTileDamage, FromHost)
        .remote("setTileHealth", &Map::setTileHealth, FromHost)
        .remote("spawn_tile_break_particles", &Map::remoteSpawnParticles, FromMember)
        .accepts(usualLimit, usualLimit, between(-100, 100));
}

const std::array<Map::Biome, 5> Map::BIOME_LIST{{{"grey", Colour::fromHex("232532")},
                                                 {"red", Colour::fromHex("3c2436")},
                                                 {"yellow", Colour::fromHex("35221e")},
                                                 {"blue", Colour::fromHex("142137")},
                                                 {"green", Colour::fromHex("19383e")}}};
// The rock outside the mine gets darker from the surface down, over this height times the background's scale.
static constexpr double BACKDROP_FADE_HEIGHT = 100;

// The colour that stands for a biome in the shaders. An unknown biome looks like the first one.
static Colour colourOf(std::string_view biome) {
    auto found = std::ranges::find(Map::BIOME_LIST, biome, &Map::Biome::name);
    return found == Map::BIOME_LIST.end() ? Map::BIOME_LIST[0].colour : found->colour;
}

// Later methods use most of these pointers unchecked, so the scene must contain nodes of these
// names. bgElements and borderDeco are searched below backgroundRender and tileRender, which
// therefore have to be found first.
void Map::onBuilt() {
    tilesNode = child<Tiles>("Tiles");
    dropSystem = child("Drops");
    tileBorders = child<Node2D>("TileBorders");
    tileRender = child<Node2D>("TileRender");
    backgroundRender = child<Node2D>("BackgroundRender");
    bgElements = backgroundRender->child<Node2D>("BackgroundElements");
    borderDeco = tileRender->child<BorderDecorations>();
    mainStones = descendant<Sprite>("MainStones");
    backgroundSprite = descendant<Sprite>("BackgroundSprite");
    lightSprite = child<Sprite>("LightSprite");
    rocksView = child<View>("ViewportRocks");
    crackView = child<View>("ViewportCrackImpact");
}

// ---- set-up ----

void Map::onEnter() {
    double length = BACKDROP_FADE_HEIGHT * child<Node2D>("Background")->scale().y;
    tree().each<Sprite>("shader-background-gradient",
                        [=](Sprite& each) { each.ownMaterial().set("grad_length", length); });
}

// Has to run before init(), which reads the grid. The used area is stored as it is now, and
// isWithinBounds() measures against this copy, not against the live grid.
void Map::setTileData(MapData grid) {
    tileData = std::move(grid);
    if (Network->isServer())
        Data->apply("map.depthpixels", tileData.getSize().y * GameWorldService::TILE_SIZE);
    initialUsedRect = tileData.getUsedRect();
}

void Map::init(bool fromDeserialize, bool generateChambers) {
    forgetOldMine();
    borderDeco->init(borderSprites);
    Style->init(this);
    if (Network->isServer()) Data->apply("map.tilesDestroyed", 0);
    // Three iron cells in layer 0 and one in layer 2 give {0: 3, 2: 1}. Layers without iron get no
    // entry, so they don't count in getProgress().
    for (Vec2i coord : tileData.getResourceCellsById(TILE_IRON))
        ++startingIronCountByLayer[tileData.getBiomev(coord)];
    currentIronCountByLayer = startingIronCountByLayer;
    if (generateChambers && !fromDeserialize) addChambers();
    Achievements->addIfOpen(this, "MINE_ALL");

    // The size comes first because the next three steps build on it, and the pictures must exist
    // before placeLayers() hands their textures to the materials.
    tilemapSize = tileData.getMaxSize();
    pictures.create(tilemapSize);
    placeLayers();
    paintRock();
    for (auto name : {"Team1CentralMarker", "Team2CentralMarker"})
        if (auto marker = child<CentralMarker>(name))
            marker->init(tilemapSize.y * GameWorldService::TILE_SIZE);
    // A saved mine is set up twice: first empty, then with the saved data. Only the second time it is ready.
    ready = fromDeserialize || !SaveGame->currentLoadingSavegame || StageManager->isInDeviceSelection();
    if (ready) mapReady();
}

// Lets init() run again on the same map. The loops depend on freeNow() taking a node out of its
// parent at once; otherwise they would never end.
void Map::forgetOldMine() {
    while (!tilesNode->children().empty()) tilesNode->children().back()->freeNow();
    for (Node* layer : {tileBorders, bgElements})
        while (!layer->children().empty()) layer->children().back()->freeNow();
    tilesNode->clear();
    borderSprites.clear();
    visibleTileCoords.clear();
    visuallyRevealedTiles.clear();
    tileCoordsToReveal.clear();
    tileRevealedListeners.clear();
    tileDestroyedListeners.clear();
    // init() adds to these counts, so leftovers would make a second set-up count the iron twice.
    // currentIronCountByLayer needs no clearing, as init() overwrites it.
    startingIronCountByLayer.clear();
    landmarkCoords.clear();
    dropDeltas.clear();
    pathfinder.cleanup();
}

void Map::placeLayers() {
    Vec2i size = tilemapSize * GameWorldService::TILE_SIZE;
    for (auto view :
         {rocksView, crackView, child<View>("ViewportLights"), child<View>("ViewportBackgroundAlpha")})
        if (view) view->setSize(size);
    // The rock is drawn a single time and then serves both sprites below as their texture. The
    // cracks stay undrawn until flashCracks() starts the timer that frame() watches.
    rocksView->draws = View::Draws::Once;
    crackView->draws = View::Draws::Never;

    // For a mine 240 pixels wide this is -120 - 12 = -132.
    double left = -size.x / 2 - 12;
    Vec2 corner(left, -24);
    tileRender->setPosition(corner);
    backgroundRender->setPosition(corner);
    lightSprite->setPosition({left, lightSprite->position().y});
    if (auto rocks = rocksView->child<Node2D>("Rocks"))
        rocks->setPosition(Vec2(size.x / 2, rocks->position().y));
    // Undoes the shift of its parent backgroundRender, for 240 pixels -132 + 132 and -24 + 24, so
    // nodes added here use the map's own coordinates.
    bgElements->setPosition(Vec2(size.x / 2 + 12, 24));
    // The decorations' origin is the lower right corner of cell (0, 0).
    borderDeco->setPosition(Vec2(size.x / 2 + 24, 120));

    mainStones->setTexture(rocksView->texture());
    backgroundSprite->setTexture(rocksView->texture());
    Material &foreground = mainStones->ownMaterial(), &background = backgroundSprite->ownMaterial();
    pictures.give(foreground, background);
    foreground.set("crack_impact", Weak<View>(crackView));
    background.set("bg_alpha_map", Weak<View>(child<View>("ViewportBackgroundAlpha")));
    lightSprite->setTexture(child<View>("ViewportLights")->texture());
    for (Material* material : {&foreground, &background}) showIn(*material);
}

// Reads the textures in `pictures` and the present place of mainStones, so init() must have
// created and placed them. The corner and the size are passed as plain values and don't follow
// later changes.
void Map::showIn(Material& material) const {
    material.set("light_map", Weak<View>(child<View>("ViewportLights")));
    material.set("mask_map", pictures.hole.texture);
    material.set("rock_falloff_map", pictures.falloff.texture);
    material.set("biome_color_map", pictures.biome.texture);
    material.set("mask_noise_factor_map", pictures.noise.texture);
    material.set("mine_corner", mainStones->globalPosition());
    material.set("pixel_size", Vec2(tilemapSize * TILE_SIZE));
}

// Chooses pictures of rock by the hardness of each cell. Cells around the mine look hardest.
static void layRock(TilePicture& rocks, const MapData& grid, Vec2i size) {
    // Columns left of the middle are negative, and % keeps the sign: -3 stays -3, then -3 + 8 = 5
    // gives a valid picture.
    auto turn = [](int n) { return (n % 8 + 8) % 8; }; // the pictures repeat after eight cells
    rocks.layers.clear();
    for (int x = -size.x / 2; x < size.x / 2; ++x)
        for (int y = -2; y < size.y - 1; ++y) {
            // Row -2 isn't looked up in the grid. Its -1 takes the same path as a negative
            // hardness from the grid and ends as indestructible rock.
            int hardness = y == -2 ? -1 : grid.getHardness(x, y);
            int source = hardness < 0 ? int(HARDNESS_INDESTRUCTIBLE) : hardness;
            rocks.layers.set(0, {x, y}, {source, {turn(x), turn(y)}});
        }
}

// Paints the rock, and fills the pictures that tell the shaders what each cell looks like: see MapPictures.h.
void Map::paintRock() {
    layRock(*rocksView->child<TilePicture>("Rocks"), tileData, tilemapSize);
    // A layer outside the list falls back on the first biome. The list is checked for being empty
    // before it is indexed.
    auto biomeColour = [&](int layer) {
        bool isKnown = layer >= 0 && layer < int(biomes.size());
        return colourOf(biomes.empty() ? "" : biomes[isKnown ? size_t(layer) : 0]);
    };
    int width = tilemapSize.x, height = tilemapSize.y;
    for (int c = 0; c < width; ++c)
        for (int r = 0; r < height; ++r) {
            // Cell (x, y) belongs to pixel (x + width / 2, y + 2). With a width of 10, c = 0 and r
            // = 0 stand for cell (-5, -1), whose pixel is (0, 1).
            int x = c - width / 2, y = r - 1;
            int hardness = tileData.getHardness(x, y), resource = tileData.getResource(x, y);
            bool isSolid = hardness == HARDNESS_INDESTRUCTIBLE;
            // In the last round r + 1 would equal the height, so min() keeps it inside the
            // picture; the last two rounds share the bottom row, and the later one wins.
            Vec2i pixel(c, std::min(r + 1, height - 1));
            // This writes row r instead of r + 1, hence it asks for the cell one row higher.
            pictures.biome.set({c, r}, biomeColour(tileData.getBiome(x, y - 1)));
            // Hardness 3 gives (0, 0.3, 0), an indestructible cell (1, 1, 0). Cells with a
            // negative hardness keep what the picture held before.
            if (hardness >= 0) pictures.noise.set(pixel, Colour(isSolid, isSolid ? 1 : 0.1 * hardness, 0));

            // Starts from the stored pixel because an earlier round may have set its blue already,
            // which a fresh colour would lose. Red marks indestructible, special and resource
            // cells, green those with a negative hardness.
            Colour cave = pictures.cave.image.pixel(pixel.x, pixel.y);
            if (isSolid || isSpecialTile(resource) || isResourceTile(resource)) cave.r = 1;
            if (hardness < 0) cave.g = 1;
            if (cave.r == 1) {
                cave.b = 1;
                for (Vec2i offset : CONST.DIRECTIONS_AND_DIAGONALS) {
                    Vec2i beside = Vec2i(c, r) + offset;
                    Colour there = pictures.cave.image.pixel(beside.x, beside.y);
                    pictures.cave.set(beside, {there.r, there.g, 1});
                }
            }
            pictures.cave.set(pixel, cave);
        }
    updateDirtyTextures();
}

// ---- cells ----

Vec2i Map::getTileCoord(Vec2 position) const {
    constexpr double FARTHEST_CELL = 1e6; // far beyond all maps; larger values could overflow in calculations
    // Position (0, 84) becomes (12, 12) and so cell (0, 0), the reverse of getTilePos(). floor()
    // matters left of the origin: (-13, 84) becomes (-1, 12), which is column -1, where a plain
    // cast would give 0. The clamp has to come before the cast, since converting a double that
    // doesn't fit an int is undefined.
    Vec2 cell = ((position + mapToWorldOffset) / GameWorldService::TILE_SIZE).floor();
    return Vec2i(
        Vec2(clamp(cell.x, -FARTHEST_CELL, FARTHEST_CELL), clamp(cell.y, -FARTHEST_CELL, FARTHEST_CELL)));
}
Vec2 Map::getTilePos(Vec2i coord) const { return Vec2(coord) * GameWorldService::TILE_SIZE + Vec2(0, 84); }
Tile* Map::getTile(Vec2i coord) const { return tilesNode->at(coord); }
// With a used area that starts at x = -5 and ends at 5, this accepts columns -4 to 4. Rows count
// from 0, so the entrance row -1 is outside.
bool Map::isWithinBounds(Vec2i coord) const {
    Recti rect = initialUsedRect;
    return coord.y >= 0 && coord.y < rect.end().y && coord.x > rect.position.x && coord.x < rect.end().x;
}
bool Map::isTileEmpty(Vec2i coord) const {
    return tileData.getHardnessv(coord) > -1 && tileData.getResourcev(coord) < 0;
}
// Asks for a layer where isTileEmpty() asks for a hardness: an open cell with a layer but hardness
// -1 passes here and fails there.
bool Map::isCaveTile(Vec2i coord) const {
    return tileData.getBiomev(coord) >= 0 && tileData.getResourcev(coord) < 0;
}
std::string Map::getBiomeOfCoord(Vec2i coord) const {
    int layer = getLayerOfCoord(coord);
    return layer >= 0 && layer < int(biomes.size()) ? biomes[size_t(layer)] : "";
}
// A cell without a valid layer gets the last biome of the list here, while paintRock() gives it
// the first.
Colour Map::getBiomeColorByCoord(Vec2i coord) const {
    std::string name = getBiomeOfCoord(coord);
    if (name.empty() && !biomes.empty()) name = biomes.back();
    return colourOf(name);
}

// Each layer weighs the same, however much iron it had. If 5 of 10 are left in one layer and 0 of
// 2 in another, the result is (0.5 + 1) / 2 = 0.75. A layer missing from the current counts is
// taken as dug out, and a mine without iron yields 0 instead of a division by zero.
double Map::getProgress() const {
    if (startingIronCountByLayer.empty()) return 0;
    double sum = 0;
    for (auto& [layer, count] : startingIronCountByLayer) {
        auto left = currentIronCountByLayer.find(layer);
        sum += left == currentIronCountByLayer.end() ? 1 : 1 - double(left->second) / count;
    }
    return sum / double(startingIronCountByLayer.size());
}

std::optional<std::vector<Vec2>> Map::findPath(Vec2 fromPos, Vec2 toPos, std::string_view teamId) const {
    // Both ends snap to the positions of their cells. A start above the mine is then moved to row
    // -1 below the team's Kolv; if there is no such Kolv, it stays where it is.
    Vec2 from = Pathfinding::positionOf(getTileCoord(fromPos));
    if (from.y < 0) { // above the mine the way leads through the team's own shaft
        auto kolv = Level->kolvsByTeamId.find(teamId);
        if (kolv != Level->kolvsByTeamId.end() && kolv->second)
            from = {kolv->second->globalPosition().x, Pathfinding::positionOf({0, -1}).y};
    }
    return pathfinder.findPath(from, Pathfinding::positionOf(getTileCoord(toPos)));
}

// ---- layers ----

void Map::setTilesVisible(bool visible) {
    tree().each<Node2D>("shaft-gadget", [&](Node2D& gadget) { gadget.setVisible(visible); });
    for (Node2D* node : {static_cast<Node2D*>(tilesNode), tileBorders, tileRender, backgroundRender,
                         static_cast<Node2D*>(lightSprite)})
        node->setVisible(visible);
}
void Map::addTileOverlayEffect(Node* node) { child("TileOverlays")->add(node); }

void Map::addSpriteToBGAlpha(const Sprite* sprite) {
    auto cutOuts = child<View>("ViewportBackgroundAlpha");
    auto copy = as<Sprite>(copyOf(sprite));
    // Converts from the world to the view, whose origin is its upper left corner. In a view 240
    // pixels wide, (0, 84) becomes (132, 60). The width is set in placeLayers(), so init() has to
    // come first.
    copy->setPosition(sprite->globalPosition() + Vec2(cutOuts->size().x / 2, 48) + mapToWorldOffset);
    copy->setVisible(true);
    cutOuts->child("AlphaImages")->add(copy);
    // Requests one new drawing from scratch, which includes the copies that are still below
    // AlphaImages from earlier calls.
    cutOuts->clears = View::Clears::Once;
    cutOuts->draws = View::Draws::Once;
}

// Forgetting the cell lets revealTileVisually() show it again later. As this doesn't call
// updateDirtyTextures(), the caller has to do so after its last change.
void Map::removeTileVisually(Vec2i coord) {
    visuallyRevealedTiles.erase(coord);
    pictures.removeCell(coord, int(Data->ofOr("map.revealdistance", 1).whole()));
}
// A cell that is already shown stops at the insert and returns false. Callers with many cells can
// collect the results and update the textures once at the end.
bool Map::revealTileVisuallyWithoutTexturesUpdate(Vec2i coord) {
    return visuallyRevealedTiles.insert(coord).second && pictures.showCell(coord);
}
void Map::revealTileVisually(Vec2i coord) {
    if (revealTileVisuallyWithoutTexturesUpdate(coord)) updateDirtyTextures();
}

// Lets the rock's cracks flash around a cell. Flashes have a picture of their own, which is drawn only while
// there are some.
void Map::flashCracks(Vec2i coord) {
    auto impact = crackView ? makeScene<Node2D>("content/map/tile/CrackImpact") : nullptr;
    if (!impact) return;
    impact->setPosition(Vec2(coord * GameWorldService::TILE_SIZE) + Vec2(12 * tilemapSize.x + 12, 58));
    crackView->add(impact);
    // A further flash sets the time back to 0.1 s instead of adding to it.
    viewportCrackUpdate = 0.1;
}

// For developers of the shaders: saves the pictures that describe the mine.
static void savePictures(const MapPictures& pictures) {
    const std::pair<const char*, const MapPictures::Picture&> all[] = {
        {"holeImage", pictures.hole},        {"rockFalloffImage", pictures.falloff},
        {"damageImage", pictures.damage},    {"bgCaveImage", pictures.cave},
        {"biomeColorImage", pictures.biome}, {"noiseFactorImage", pictures.noise}};
    // The frame number starts each file name, so the pictures of one key press belong together:
    // frame 120 gives 120holeImage.png. The first failed write ends the loop.
    std::string moment = "content/map/shaders/debugimages/" + std::to_string(Program::current->frames);
    for (auto& [name, picture] : all)
        if (auto fault = Program::current->settings.files.game.writeBytes(moment + name + ".png",
                                                                          picture.image.toPng()))
            return Logger->error("can't save pictures of the mine: " + fault.message(), "Map", moment);
}

void Map::frame(double dt) {
    if (GameWorld->devMode && input().justPressed("num6")) savePictures(pictures);
    if (!crackView) return;
    // With steps of 0.04 s the timer reads 0.1, 0.06 and 0.02, so three frames draw; the fourth
    // sees -0.02 and switches to the last drawing. Later frames change nothing, as the mode is no
    // longer Always.
    if (viewportCrackUpdate > 0)
        crackView->draws = View::Draws::Always;
    else if (crackView->draws == View::Draws::Always)
        crackView->draws = View::Draws::Once; // draws an empty picture once all flashes are over
    viewportCrackUpdate -= dt;
}

// ---- ore that reaches over the borders of its cells ----

namespace {
using Resources = std::array<int, std::size(OreEdge::CELLS)>; // the resource of each cell at a corner

// Packs the cells that pass the test into bits, the first cell in the lowest. If the first and
// third of four pass, the result is 1 + 4 = 5.
int layoutOf(const Resources& resources, auto isPart) {
    int layout = 0;
    for (size_t i = 0; i < resources.size(); ++i) layout |= isPart(resources[i]) << i;
    return layout;
}

// Compares layer numbers, not names, so a corner between two layers counts as mixed even if both
// have the same biome.
std::string biomeAround(const Map& map, Vec2i corner) {
    int layer = map.getLayerOfCoord(corner);
    bool isOne = std::ranges::all_of(OreEdge::CELLS,
                                     [&](Vec2i cell) { return map.getLayerOfCoord(corner + cell) == layer; });
    return isOne ? map.getBiomeOfCoord(corner) : std::string(Corner::MIXED);
}

OreEdge* newOverlay(Vec2i corner, Node& layer) {
    auto overlay = makeScene<OreEdge>("content/map/border/ResourceBorderOverlay");
    if (!overlay) return nullptr;
    overlay->setName(std::to_string(corner.x) + "x" + std::to_string(corner.y));
    // Half a cell further right and down lies the corner that the cell shares with its right and
    // lower neighbours.
    overlay->setPosition(Vec2(corner * TILE_SIZE) + Vec2(TILE_SIZE, TILE_SIZE) / 2);
    layer.add(overlay);
    Style->init(overlay);
    return overlay;
}
} // namespace

// A corner bears the coordinates of the cell to its upper left, so a cell touches four of them:
// (3, 2) updates (2, 1), (2, 2), (3, 1) and (3, 2).
void Map::updateBorderSpriteOfTileCoord(Vec2i coord) {
    for (Vec2i corner : {Vec2i(-1, -1), Vec2i(-1, 0), Vec2i(0, -1), Vec2i(0, 0)})
        updateBorderSprite(coord.x + corner.x, coord.y + corner.y);
}

void Map::updateBorderSprite(int x, int y) {
    // Indexed by the layout bits. Entry 0 is a mere filler, since a corner with layout 0 returns
    // before the lookup.
    static constexpr Vec2i FRAMES[16] = {{},     {0, 0}, {1, 0}, {2, 0}, {3, 0}, {0, 1}, {1, 1}, {2, 1},
                                         {3, 1}, {0, 2}, {1, 2}, {2, 2}, {3, 2}, {0, 3}, {1, 3}, {3, 3}};
    // Gives the first row of each ore's block of frames. Layout 5 is frame (0, 1), which for iron
    // becomes (0, 9).
    static constexpr std::pair<int, int> ROWS[] = {{TILE_IRON, 8}, {TILE_SAND, 0}, {TILE_WATER, 4}};

    Vec2i at(x, y);
    // Comes before the early returns, so that the decorations also learn of corners that have just
    // become empty.
    borderDeco->markDirtyTile(at);
    Resources resources;
    for (size_t i = 0; i < resources.size(); ++i)
        resources[i] = tileData.getResourcev(at + OreEdge::CELLS[i]);
    int layout = layoutOf(resources, [](int resource) { return resource >= 0; });
    auto known = borderSprites.find(at);
    // All cells here are open. The entry goes along with its overlays, so if something grows here
    // later, the corner starts anew and determines its biome again.
    if (layout == 0) {
        if (known == borderSprites.end()) return;
        for (auto& [ore, overlay] : known->second.overlays)
            if (overlay) overlay->free();
        borderSprites.erase(known);
        return;
    }
    // The biome is determined once, when the corner is first stored; later updates change its
    // layout and overlays.
    if (known == borderSprites.end())
        known = borderSprites.emplace(at, Corner{.biome = biomeAround(*this, at)}).first;
    Corner& corner = known->second;
    corner.layout = layout;
    for (auto [ore, row] : ROWS) {
        auto& overlay = corner.overlays[ore];
        // An overlay is made when its ore first appears at this corner. If the ore goes while
        // another cell is still filled, the overlay stays with quarters 0. If creating it fails,
        // the next update tries again.
        if (!overlay && std::ranges::count(resources, ore) > 0) overlay = newOverlay(at, *tileBorders);
        auto edge = as<OreEdge>(overlay.get());
        if (!edge) continue;
        edge->setCell(FRAMES[layout] + Vec2i(0, row));
        // The frame follows all filled cells, the quarters this ore alone. With iron, sand and two
        // open cells the layout is 3, while iron gets quarters 1 and sand 2.
        edge->quarters = layoutOf(resources, [ore](int resource) { return resource == ore; });
    }
}
