// How rock answers a tool: by its hardness, by what lies in it, and higher the nearer it is to breaking.
#pragma once
#include "engine/scene/Node.h"

class TileHitSounds : public Node {
    NODE(TileHitSounds, Node)
public:
    void hit(const std::string& type, int hardness, double relativeHealth, bool buffed,
             bool playHitPitch) const;
};
