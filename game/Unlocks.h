// Tells on all peers what is unlocked. The host's progress counts for everybody.
#pragma once
#include "engine/scene/Node.h"
#include <map>

class Unlocks : public Node {
    NODE(Unlocks, Node)
public:
    using Ids = std::vector<std::string>;
    enum RewardStatus { LOCKED, UNLOCKED, ENABLED }; // UNLOCKED: bought, but off; ENABLED: bought and on

    bool is_unlocked(const std::string& id) const;
    Ids get_unlocked_pets() const { return known().get("unlockedPets").as<Ids>(); }
    Ids get_unlocked_run_modifiers() const { return known().get("unlockedRunModifiers").as<Ids>(); }
    std::map<std::string, Ids> get_unlocked_skins() const; // skins for each Tarrow

    // ---- assignments, and rewards bought with their badges ----
    Ids get_unlocked_assignments() const { return known().get("unlockedAssignments").as<Ids>(); }
    Ids get_unlocked_rewards() const { return known().get("unlockedRewards").as<Ids>(); }
    RewardStatus get_reward_status(const std::string& id) const;
    int get_assignment_progress() const { return known().get("assignmentProgress").as<int>(); }
    int get_assignment_progress_by_id(const std::string& id) const;
    int get_available_badges() const { return known().get("availableBadges").as<int>(); }
    std::map<std::string, Ids> get_used_assignment_gadgets() const;
    std::map<std::string, int> get_last_chosen_assignment_difficulty() const;
    // Limits of the assignment chosen in the loadout.
    Ids get_assignment_upgrade_limits() const { return known().get("assignmentUpgradeLimits").as<Ids>(); }
    int get_assignment_free_gadgets() const { return known().get("assignmentFreeGadgets").as<int>(); }

    // ---- sent by the host to its clients ----
    static int calculate_available_badges(); // rewards that are off still cost their badges
    Dict serialize() const;
    void deserialize(const Dict& fromHost) { data = fromHost; }

private:
    Dict known() const; // all answers: on the host from its progress, on a client as received
    Dict data;
};
