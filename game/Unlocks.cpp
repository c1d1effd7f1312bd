#include "game/Unlocks.h"
#include "game/GameWorld.h"
#include "systems/network/Network.h"

REGISTER(Unlocks, c) {}

bool Unlocks::is_unlocked(const std::string& id) const {
    return Network->is_server() ? GameWorld->isUnlocked(id) : data.get("unlockedElements").list().has(id);
}
Unlocks::RewardStatus Unlocks::get_reward_status(const std::string& id) const {
    if (!Network->is_server()) return data.get("assignmentRewardStatus").dict().get(id, LOCKED);
    auto known = GameWorld->assignmentRewardStatus.find(id);
    return known == GameWorld->assignmentRewardStatus.end() ? LOCKED : RewardStatus(known->second);
}
