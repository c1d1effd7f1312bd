// What has been unlocked, asked in the same way on every peer: by the host's progress.
#pragma once
#include "engine/scene/Node.h"
#include <map>

class Unlocks : public Node {
    NODE(Unlocks, Node)
public:
    using Ids = std::vector<std::string>;
    enum RewardStatus { LOCKED, UNLOCKED, ENABLED }; // bought: switched off, switched on

    bool is_unlocked(const std::string& id) const;
    Ids get_unlocked_pets() const { return known().get("unlockedPets").as<Ids>(); }
    Ids get_unlocked_run_modifiers() const { return known().get("unlockedRunModifiers").as<Ids>(); }
    std::map<std::string, Ids> get_unlocked_skins() const; // by Tarrow

    // ---- assignments and the rewards that their badges buy ----
    Ids get_unlocked_assignments() const { return known().get("unlockedAssignments").as<Ids>(); }
    Ids get_unlocked_rewards() const { return known().get("unlockedRewards").as<Ids>(); }
    RewardStatus get_reward_status(const std::string& id) const;
    int get_assignment_progress() const { return known().get("assignmentProgress").as<int>(); }
    int get_assignment_progress_by_id(const std::string& id) const;
    int get_available_badges() const { return known().get("availableBadges").as<int>(); }
    std::map<std::string, Ids> get_used_assignment_gadgets() const;
    std::map<std::string, int> get_last_chosen_assignment_difficulty() const;
    // Of the one that the loadout names.
    Ids get_assignment_upgrade_limits() const { return known().get("assignmentUpgradeLimits").as<Ids>(); }
    int get_assignment_free_gadgets() const { return known().get("assignmentFreeGadgets").as<int>(); }

    // ---- from the host to its clients ----
    static int calculate_available_badges(); // what was bought stays paid for, also while it is off
    Dict serialize() const;
    void deserialize(const Dict& fromHost) { data = fromHost; }

private:
    Dict known() const; // the answers: by the progress of now, or as the host has sent them
    Dict data;
};
