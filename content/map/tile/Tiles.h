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
    void add_tile(Tile* tile);
    Tile* at(Vec2i coord) const;
    void clear() { tiles.clear(), tiles_to_destroy.clear(); }
    // Sends the tiles that broke while that client was still loading.
    void network_tiles_to_destroy(int peer_id);
    void tellHit(const Tile& tile, Vec2 dir, double dmg, const std::string& teamId,
                 const std::string& tarrowTechId);
    void tellBreak(const Tile& tile, const std::string& teamId, const std::string& tarrowTechId);

    // ---- sent by the host to every peer in the level ----
    void network_infect_tile(Vec2i coord, const std::string& teamId, int overlaySeed);
    void network_infest_with_worms(Vec2i coord, const std::string& teamId, int overlaySeed);
    void network_play_tile_overlay(Vec2i coord);
    void network_change_tile_type(Vec2i coord, int typeId);
    void network_remove_tile_overlay(Vec2i coord);
    void change_tile_type(Vec2i coord, int typeId); // changes this peer only

    void onBuilt() override;

private:
    void propagate_hit(Vec2i coord, Vec2 dir, double dmg, std::string teamId, std::string tarrowTechId);
    void propagate_destroyed(Vec2i coord, bool exploded, std::string teamId, std::string techId);
    void propagate_bulk_destroyed(std::vector<Vec2i> coords);
    void report_broken(Vec2i coord, std::string teamId, std::string techId);
    void infect_tile(Vec2i coord, std::string teamId, int overlaySeed);
    void infest_with_worms(Vec2i coord, std::string teamId, int overlaySeed);
    void play_tile_overlay(Vec2i coord);
    void remove_tile_overlay(Vec2i coord);

    Map* map = nullptr;
    std::unordered_map<Vec2i, Weak<Tile>> tiles;
    std::map<int, std::vector<Vec2i>> tiles_to_destroy; // for each peer that is loading
};
