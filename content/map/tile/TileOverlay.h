// Something that grows over a tile: worms, roots or mycelium. Tile::setTileOverlay creates it. The tile also
// saves it and sends it to joining peers.
//   class WormOverlay : public Node2D, public TileOverlay { ... };  // its parent is the tile
//   map->tilesNode->networkInfestWithWorms(cell, teamId, seed); // on the host, for all
#pragma once
#include "systems/data/SaveRecord.h"

struct TileOverlay : Saveable {
    std::string teamId;
    int s = -1; // the seed of its random numbers, which makes it alike on all peers

    virtual void play() {}
    virtual void removeFromTile() {}
    void keep(SaveRecord&) override {}
};
