// The mine of a run: its grid, the tiles of uncovered cells, loose things, and the drawing of all that. Cells
// become visible by a flood fill that starts at the entrances and runs through all open cells.
//   map->getTile(cell)->hit(direction, damage, teamId);
//   map->addTileRevealedListener(this, cell);
#pragma once
#include "content/map/MapPictures.h"
#include "content/map/Pathfinding.h"
#include "content/map/border/Corners.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Task.h"
#include "game/LevelStartData.h"
#include "game/mine/MapData.h"
#include "game/mine/Placements.h"
#include <unordered_set>

class BorderDecorations;
class Cave;
class Chamber;
class Landmark;
class Material;
class Random;
class Sprite;
class Tile;
class Tiles;
class View;

struct TileRevealedListener {
    virtual ~TileRevealedListener() = default;
    virtual void tileRevealed(Vec2i coord) = 0;
};
struct TileDestroyedListener {
    virtual ~TileDestroyedListener() = default;
    virtual void tileDestroyed(Vec2i coord) = 0;
};
// A gadget in the shaft below its Kolv. It reaches down as far as the shaft is open.
struct ShaftGadget {
    virtual ~ShaftGadget() = default;
    virtual void setLength(int cells) = 0;
    virtual int tileLength() const { return 0; }
};

class Map : public Node2D {
    NODE(Map, Node2D)
public:
    // Add this to a place in the world to get its distance from the grid's origin, in pixels.
    static constexpr Vec2 mapToWorldOffset{12, -72};
    struct Biome {
        std::string_view name;
        Colour colour;
    };
    static const std::array<Biome, 5> BIOME_LIST;

    // ---- set-up: first set these fields, then call init(), addCaves() and revealInitialState() ----
    std::vector<std::string> biomes; // names, one for each layer
    Placements chamberPlacements, cavePlacements;
    void setTileData(MapData grid);
    MapData& getTileData() { return tileData; }
    const MapData& getTileData() const { return tileData; }
    void init(bool fromDeserialize = false, bool generateChambers = true);
    bool isMapReady() const { return ready; }
    Signal<> mapReady;

    // ---- contents of a new mine, see MapPlacements.cpp ----
    // The host calls the next three in this order, before the map gets the grid. Chambers and caves also
    // change the grid.
    static Placements generateChamberPlacements(MapData& grid);
    static std::vector<std::string> generateBiomes();
    static Placements generateCaves(MapData& grid, const std::vector<std::string>& biomes);
    static std::vector<Vec2i> getResourceClusterTopLeft(int id, MapData& grid);
    static void addGiftChamber(const std::string& giftType, MapData& grid, Placements& placements);
    static bool shouldGenerateVovidededCave();

    // ---- chambers and caves in this mine, see MapLandmarks.cpp ----
    void addCaves(); // adds the caves listed in cavePlacements
    // Adds the cave at a random place in the layer `biomeIndex`. Does nothing if there is no room.
    void addCave(Random& dice, Cave* cave, int biomeIndex, int minDistanceToCenter);
    // Adds a chamber. If `scene` is no chamber or the place lies far outside the mine, this writes a warning
    // to the log and returns none.
    Chamber* addChamber(Vec2i coord, std::string_view scene);
    // Frees the landmark and returns false if the place lies far outside the mine.
    bool addLandmark(Vec2i coord, Landmark* landmark);
    bool isLandmarkTile(Vec2i coord) const { return landmarkCoords.contains(coord); }
    std::unordered_set<Vec2i> landmarkCoords;

    // ---- cells; places in the world are pixels ----
    Vec2i getTileCoord(Vec2 position) const;
    Vec2 getTilePos(Vec2i coord) const; // the middle of the cell
    Tile* getTile(Vec2i coord) const;
    bool isWithinBounds(Vec2i coord) const;
    bool isTileEmpty(Vec2i coord) const; // true for open cells within the mine
    bool isCaveTile(Vec2i coord) const;
    static bool isResourceTile(int id) { return id >= TILE_IRON && id <= TILE_SAND; }
    std::string getBiomeOfCoord(Vec2i coord) const;
    int getLayerOfCoord(Vec2i coord) const { return tileData.getBiomev(coord); }
    Colour getBiomeColorByCoord(Vec2i coord) const;
    bool isRevealed(Vec2i coord) const { return getTile(coord); } // false for all open cells
    const std::unordered_map<Vec2i, int>& getVisibleTileCoords() const { return visibleTileCoords; }
    Vec2i getTilemapSize() const { return tilemapSize; }
    bool isShown(Vec2i coord) const { return visuallyRevealedTiles.contains(coord); }
    std::optional<std::vector<Vec2>> findPath(Vec2 fromPos, Vec2 toPos, std::string_view teamId) const;
    double getProgress() const; // share of the iron that has been dug out: the mean of all layers with iron

    // ---- revealing, see MapReveal.cpp ----
    std::vector<Vec2i> tileCoordsToReveal; // the last one is revealed first
    void floodRevealTiles(bool forceUpdate = false);
    void revealTile(Vec2 coord);
    void revealInitialState(Vec2i start = {0, -1});
    // On the host: reveals a tile inside the rock on all peers. Does nothing on clients.
    void networkRevealTile(Vec2i coord, double delay = 0);
    void growTile(Vec2i coord, int resourceId);
    void removeAllEmptyBorderTilesVisually();
    void addTileRevealedListener(TileRevealedListener* listener, Vec2i coord);
    void removeTileRevealedListener(TileRevealedListener* listener, Vec2i coord);

    // ---- damage and breaking, see MapMining.cpp ----
    void addTileDamage(double hitPower, double damage, Vec2 direction, Vec2i coord);
    void setTileDamage(double damage, Vec2 direction, Vec2i coord);
    void networkSetTileDamage(double damage, Vec2 direction, Vec2i coord);
    void networkSetTileHealth(Vec2i coord, double health);
    // Breaks a tile on this peer only. The host also creates the tile's drops.
    void destroyTile(Tile* tile, std::string teamId, std::string tarrowTechId = "");
    void onTileRemoved(Vec2i coord);
    void addTileDestroyedListener(TileDestroyedListener* listener, Vec2i coord);
    void removeTileDestroyedListener(TileDestroyedListener* listener, Vec2i coord);
    void changeTileType(Tile* tile, int resourceId);
    // Destroys tiles along a line or in a disc: one cell or ring of cells every 0.08 s.
    Task damageTileDirection(Vec2 pos, Vec2i dir, int distance, std::string teamId, double delay = 0);
    Task damageTileCircleArea(Vec2 pos, double radius, std::string teamId, double delay = 0,
                              Vec2 offset = {});
    int freeTiles(const std::vector<Vec2i>& coords);
    void networkSpawnTileBreakParticles(Vec2i coord, Vec2 location, Vec2 direction, std::string type,
                                        bool explosion, bool dirt);
    void spawnTileBreakParticles(Vec2i coord, Vec2 location, Vec2 direction, std::string type, bool explosion,
                                 bool dirt);
    Signal<Vec2> tileDestroyed; // with the middle of a cell that was dug out or found open

    // ---- the shaft ----
    void addMineShaftGadget(Node2D* gadget, const std::string& teamId);
    void updateLiftLength(int x);
    void createEmptyTile(Vec2i coord, int biome, const std::string& teamId);
    void buildBorderAroundTile(Vec2i coord, int biome);

    // ---- layers for other nodes ----
    void addDrop(Node* node) { add(node); }
    void addTileOverlayEffect(Node* node);
    void addSpriteToBGAlpha(const Sprite* sprite);
    void hideTiles() { setTilesVisible(false); }
    void showTiles() { setTilesVisible(true); }
    void updateBorderSprite(int x, int y);
    void updateBorderSpriteOfTileCoord(Vec2i coord);
    void updateDirtyTextures() { pictures.upload(); }
    BorderDecorations* decorations() const { return borderDeco; }
    // Adds a node behind the mine, where it is visible through the open parts.
    void addToBackground(Node2D* node) { bgElements->add(node); }
    // Passes the mine's light and holes to a shader: see shaders/lit.glsl.
    void showIn(Material& material) const;
    void removeTileVisually(Vec2i coord);
    bool revealTileVisuallyWithoutTexturesUpdate(Vec2i coord);
    void revealTileVisually(Vec2i coord);

    // ---- saves and late joiners, see MapState.cpp ----
    Dict serialize() const;
    void deserialize(const Dict& data);
    Dict getMapData() const { return tileData.layersByNumber(); }
    const std::vector<std::string>& getBiomes() const { return biomes; }
    const Placements& getChamberPlacements() const { return chamberPlacements; }
    const Placements& getCavePlacements() const { return cavePlacements; }
    Bytes getTileStateData() const;
    void setTileStateData(const Bytes& bytes);
    void networkTilesToDestroy(int peerId);

    Tiles* tilesNode = nullptr;
    Weak<Node> dropSystem;
    // For each ore: number of drops given, minus the expected number.
    std::map<std::string, double, std::less<>> dropDeltas;

    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;

private:
    void forgetOldMine();
    void addChambers();
    void placeLayers();
    void paintRock();
    void setTilesVisible(bool visible);
    void dressHiddenCaves();

    void makeTile(Vec2i coord, int resource);
    void playBreakSound(const Tile& tile, const std::string& tarrowTechId);
    int dropCount(const Tile& tile);
    void spawnDrop(const Tile& tile, const std::string& teamId);
    void blast(Vec2i cell, Vec2i from, const std::string& teamId);
    void flashCracks(Vec2i coord);
    void showCracks(const Tile& tile); // for a tile that was already damaged
    void remoteRevealTile(Vec2i coord);
    std::vector<Vec2i> cellsFoundInRock() const;
    void remoteSpawnParticles(Vec2i coord, Vec2 location, Vec2 direction, std::string type, bool explosion,
                              bool dirt);
    void setTileHealth(Vec2i coord, double health);

    MapData tileData;
    Recti initialUsedRect;
    Vec2i tilemapSize;
    MapPictures pictures;
    Pathfinding pathfinder;
    bool ready = false, isFirstDrop = true;

    std::unordered_map<Vec2i, int> visibleTileCoords; // -1: open; otherwise the number of its rock or ore
    std::unordered_set<Vec2i> visuallyRevealedTiles;
    std::unordered_map<Vec2i, std::vector<Weak<TileRevealedListener>>> tileRevealedListeners;
    std::unordered_map<Vec2i, std::vector<Weak<TileDestroyedListener>>> tileDestroyedListeners;
    Corners borderSprites;
    std::map<int, int> startingIronCountByLayer, currentIronCountByLayer;

    BorderDecorations* borderDeco = nullptr;
    Node2D *tileBorders = nullptr, *tileRender = nullptr, *backgroundRender = nullptr, *bgElements = nullptr;
    Sprite *mainStones = nullptr, *backgroundSprite = nullptr, *lightSprite = nullptr;
    View *rocksView = nullptr, *crackView = nullptr;
    double viewportCrackUpdate = 0;
};
