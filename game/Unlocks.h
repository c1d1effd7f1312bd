// What has been unlocked, asked in the same way on every peer: by the host's progress.
#pragma once
#include "engine/scene/Node.h"

class Unlocks : public Node {
    NODE(Unlocks, Node)
public:
    enum RewardStatus { LOCKED, UNLOCKED, ENABLED }; // bought: switched off, switched on

    bool is_unlocked(const std::string& id) const;
    RewardStatus get_reward_status(const std::string& id) const;

    Dict data; // on a client, what the host has sent
};
