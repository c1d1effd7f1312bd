// Sounds of a tool on a tile. They depend on the tile's hardness and contents, and get higher the nearer the
// tile is to breaking.
#pragma once
#include "engine/scene/Node.h"

class TileHitSounds : public Node {
    NODE(TileHitSounds, Node)
public:
    void hit(const std::string& type, int hardness, double relativeHealth, bool buffed,
             bool playHitPitch) const;
};
