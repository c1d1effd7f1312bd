// Sends the monsters of a team's nights. So far the nights are quiet.
#pragma once
#include "engine/scene/Node.h"

class Monsters : public Node {
    NODE(Monsters, Node)
public:
    std::string teamId;
    bool disabled = false;
    void init() {} // the level is about to start
};
