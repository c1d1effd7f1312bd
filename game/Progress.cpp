#include "game/Progress.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"

namespace {
template <class T> Dict dictOf(const std::map<std::string, T>& map) {
    Dict dict;
    for (auto& [id, value] : map) dict.set(id, value);
    return dict;
}
int badgesEarned() {
    int sum = 0;
    for (auto& [assignment, badges] : GameWorld->assignmentProgress) sum += badges;
    return sum;
}
} // namespace

int availableBadges() {
    int spent = 0;
    for (auto& [id, status] : GameWorld->assignmentRewardStatus)
        if (auto reward = Data->find(Data->rewards, id); reward && status != Unlocks::LOCKED)
            spent += reward->badges;
    return badgesEarned() - spent;
}

Dict unlocksForClients() {
    auto& world = *GameWorld.get();
    Dict all{{"assignmentRewardStatus", dictOf(world.assignmentRewardStatus)},
             {"assignmentProgress", badgesEarned()},
             {"assignmentProgressById", dictOf(world.assignmentProgress)},
             {"unlockedElements", world.unlockedElements},
             {"unlockedAssignments", world.unlockedAssignments},
             {"unlockedRewards", world.unlockedRewards},
             {"unlockedPets", world.unlockedPets},
             {"unlockedRunModifiers", world.unlockedRunModifiers},
             {"unlockedSkins", dictOf(world.unlockedSkins)},
             {"availableBadges", availableBadges()}};
    auto chosen = Level->loadout->modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT);
    if (auto assignment = Data->find(Data->assignments, chosen.text())) {
        all.set("assignmentFreeGadgets", assignment->freeGadgets);
        all.set("assignmentUpgradeLimits", assignment->upgradeLimits);
    }
    all.set("usedAssigmentsGadgets", dictOf(world.usedAssigmentsGadgets));
    all.set("lastChosenAssignmentDifficulty", dictOf(world.lastChosenAssignmentDifficulty));
    return all;
}
