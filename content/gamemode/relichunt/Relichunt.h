// Find the relic in the mine, and bring it home alive.
#pragma once
#include "content/gamemode/GameMode.h"
#include "engine/scene/Node.h"

class Relichunt : public Node, public GameMode {
    NODE(Relichunt, Node)
public:
    double getRunWeight(std::string_view) override { return 15; }
};
