// All tiles of the mine, by their cells. Keeps them the same on all peers: each peer sends its hits to all
// others, and a tile that breaks on the host breaks everywhere.
#pragma once
#include "engine/math/Hash.h"
#include "engine/physics/TileGrid.h"
#include <map>
#include <unordered_map>

class Map;
class Tile;

class Tiles : public TileGrid {
    NODE(Tiles, TileGrid)
public:
    void addTile(Tile* tile);
    Tile* at(Vec2i coord) const;
    void clear() { tiles.clear(), tilesToDestroy.clear(); }
    // Sends a client the tiles that broke while it was still loading.
    void networkTilesToDestroy(int peerId);
    void tellHit(const Tile& tile, Vec2 dir, double dmg, const std::string& teamId,
                 const std::string& tarrowTechId);
    void tellBreak(const Tile& tile, const std::string& teamId, const std::string& tarrowTechId);

    // ---- sent by the host to every peer in the level ----
    void networkInfectTile(Vec2i coord, const std::string& teamId, int overlaySeed);
    void networkInfestWithWorms(Vec2i coord, const std::string& teamId, int overlaySeed);
    void networkPlayTileOverlay(Vec2i coord);
    void networkChangeTileType(Vec2i coord, int typeId);
    void networkRemoveTileOverlay(Vec2i coord);
    void changeTileType(Vec2i coord, int typeId); // changes this peer only

    void onBuilt() override;

private:
    void propagateHit(Vec2i coord, Vec2 dir, double dmg, std::string teamId, std::string tarrowTechId);
    void propagateDestroyed(Vec2i coord, bool exploded, std::string teamId, std::string techId);
    void propagateBulkDestroyed(std::vector<Vec2i> coords);
    void reportBroken(Vec2i coord, std::string teamId, std::string techId);
    void infectTile(Vec2i coord, std::string teamId, int overlaySeed);
    void infestWithWorms(Vec2i coord, std::string teamId, int overlaySeed);
    void playTileOverlay(Vec2i coord);
    void removeTileOverlay(Vec2i coord);

    Map* map = nullptr;
    std::unordered_map<Vec2i, Weak<Tile>> tiles;
    std::map<int, std::vector<Vec2i>> tilesToDestroy; // for each peer that is loading: tiles that have broken
};
