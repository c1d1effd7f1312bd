// What a map gives a client that comes to it later, and what that client's map takes. `Level->map` is one.
#pragma once
#include "engine/core/Value.h"
#include "stages/level/Placements.h"

struct JoinableMap {
    virtual ~JoinableMap() = default;

    // ---- on the host ----
    virtual Dict getMapData() const = 0; // each layer by its number
    virtual const std::vector<std::string>& getBiomes() const = 0;
    virtual const Placements& getChamberPlacements() const = 0;
    virtual const Placements& getCavePlacements() const = 0;
    virtual Bytes getTileStateData() const = 0;
    virtual void network_tiles_to_destroy(int peerId) = 0; // those dug since that peer last heard of any

    // ---- on the client ----
    virtual void setTileStateData(const Bytes& states) = 0;
};
