// What can grow over a tile: worms, roots, mycelium. The tile knows it by its type, makes it and keeps it: in
// saves, and for who joins.
//   class WormOverlay : public Node2D, public TileOverlay { ... };  // its parent is the tile
//   map->tiles_node->network_infest_with_worms(cell, teamId, seed); // on the host, for all
#pragma once
#include "systems/data/SaveRecord.h"

struct TileOverlay : Saveable {
    std::string teamId; // whose it is
    int s = -1;         // the seed of its dice: it looks and acts alike on all peers

    virtual void play() {}
    virtual void removeFromTile() {}
    void keep(SaveRecord&) override {}
};
