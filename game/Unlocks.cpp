/*
 * Answers what is unlocked, the same way on host and client. The host reads the live progress in
 * `GameWorld`, and a client reads the `Dict` last given to `deserialize`. Most getters go through
 * `known`, which on the host builds the whole `Dict` anew; those asked for a single id read the
 * host's maps directly. The keys written in `serialize` are the ones the getters read, so both
 * must change together.
 */
#include "game/Unlocks.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Unlocks, c) {}

namespace {
// `mapOf` is the way back, so maps survive the trip from host to client.
template <class T> Dict dictOf(const std::map<std::string, T>& map) {
    Dict dict;
    for (auto& [id, value] : map) dict.set(id, value);
    return dict;
}
template <class T> std::map<std::string, T> mapOf(const Value& dict) {
    std::map<std::string, T> map;
    for (auto& [id, value] : dict.dict()) map[id.text()] = value.as<T>();
    return map;
}
// Searches without `[]`, which would add an entry for each id asked about. The 0 for an unknown id
// also means `LOCKED` as a reward status.
int valueOf(const std::map<std::string, int>& map, const std::string& id) {
    auto found = map.find(id);
    return found == map.end() ? 0 : found->second;
}
} // namespace

// On the host this needs `GameWorld` and `Level->loadout`, as `serialize` reads both, even for a
// question about pets.
Dict Unlocks::known() const { return Network->isServer() ? serialize() : data; }

// This is asked often, so the host answers without a copy of all unlocks.
bool Unlocks::isUnlocked(const std::string& id) const {
    return Network->isServer() ? GameWorld->isUnlocked(id) : data.get("unlockedElements").list().has(id);
}
std::map<std::string, Ids> Unlocks::getUnlockedSkins() const {
    return mapOf<Ids>(known().get("unlockedSkins"));
}
Unlocks::RewardStatus Unlocks::getRewardStatus(const std::string& id) const {
    if (Network->isServer()) return RewardStatus(valueOf(GameWorld->assignmentRewardStatus, id));
    return data.get("assignmentRewardStatus").dict().get(id, LOCKED);
}
int Unlocks::getAssignmentProgressById(const std::string& id) const {
    if (Network->isServer()) return valueOf(GameWorld->assignmentProgress, id);
    return data.get("assignmentProgressById").dict().get(id, 0);
}
std::map<std::string, Ids> Unlocks::getUsedAssignmentGadgets() const {
    return mapOf<Ids>(known().get("usedAssigmentsGadgets"));
}
std::map<std::string, int> Unlocks::getLastChosenAssignmentDifficulty() const {
    return mapOf<int>(known().get("lastChosenAssignmentDifficulty"));
}

// Reads `GameWorld` directly, so it is meant for the host; clients get the result as
// "availableBadges".
int Unlocks::calculateAvailableBadges() {
    int spent = 0;
    // With 5 badges earned, an `UNLOCKED` reward for 2 and an `ENABLED` one for 1 leave 2. A
    // reward that is not in the data costs nothing.
    for (auto& [id, status] : GameWorld->assignmentRewardStatus)
        if (auto reward = Data->find(Data->rewards, id); reward && status != LOCKED) spent += reward->badges;
    // "Unlock everything" enables rewards without enough badges.
    return std::max(0, GameWorld->getAssignmentProgress() - spent);
}

Dict Unlocks::serialize() const {
    auto& world = *GameWorld.get();
    Dict all{{"assignmentRewardStatus", dictOf(world.assignmentRewardStatus)},
             {"assignmentProgress", world.getAssignmentProgress()},
             {"assignmentProgressById", dictOf(world.assignmentProgress)},
             {"unlockedElements", world.unlockedElements},
             {"unlockedAssignments", world.unlockedAssignments},
             {"unlockedRewards", world.unlockedRewards},
             {"unlockedPets", world.unlockedPets},
             {"unlockedRunModifiers", world.unlockedRunModifiers},
             {"unlockedSkins", dictOf(world.unlockedSkins)},
             {"availableBadges", calculateAvailableBadges()}};
    auto chosen = Level->loadout->modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT);
    // Without a chosen assignment the two keys below are not set at all, so a reader must cope
    // with their absence.
    if (auto assignment = Data->find(Data->assignments, chosen.text())) {
        all.set("assignmentFreeGadgets", assignment->freeGadgets);
        all.set("assignmentUpgradeLimits", assignment->upgradeLimits);
    }
    all.set("usedAssigmentsGadgets", dictOf(world.usedAssigmentsGadgets));
    all.set("lastChosenAssignmentDifficulty", dictOf(world.lastChosenAssignmentDifficulty));
    return all;
}
