// What the host's player has unlocked. Every peer has a copy, as it counts for all players of a session.
#pragma once
#include "engine/scene/Node.h"
#include <map>

class Unlocks : public Node {
    NODE(Unlocks, Node)
public:
    using Ids = std::vector<std::string>;
    enum RewardStatus { LOCKED, UNLOCKED, ENABLED }; // UNLOCKED: bought, but off; ENABLED: bought and on

    bool isUnlocked(const std::string& id) const;
    Ids getUnlockedPets() const { return known().get("unlockedPets").as<Ids>(); }
    Ids getUnlockedRunModifiers() const { return known().get("unlockedRunModifiers").as<Ids>(); }
    std::map<std::string, Ids> getUnlockedSkins() const; // skins for each Tarrow

    // ---- assignments, and rewards bought with their badges ----
    Ids getUnlockedAssignments() const { return known().get("unlockedAssignments").as<Ids>(); }
    Ids getUnlockedRewards() const { return known().get("unlockedRewards").as<Ids>(); }
    RewardStatus getRewardStatus(const std::string& id) const;
    int getAssignmentProgress() const { return known().get("assignmentProgress").as<int>(); }
    int getAssignmentProgressById(const std::string& id) const;
    int getAvailableBadges() const { return known().get("availableBadges").as<int>(); }
    std::map<std::string, Ids> getUsedAssignmentGadgets() const;
    std::map<std::string, int> getLastChosenAssignmentDifficulty() const;
    // Limits of the assignment chosen in the loadout.
    Ids getAssignmentUpgradeLimits() const { return known().get("assignmentUpgradeLimits").as<Ids>(); }
    int getAssignmentFreeGadgets() const { return known().get("assignmentFreeGadgets").as<int>(); }

    // ---- sent by the host to its clients ----
    // Badges left to spend. A reward that is switched off still costs its badges.
    static int calculateAvailableBadges();
    Dict serialize() const;
    void deserialize(const Dict& fromHost) { data = fromHost; }

private:
    Dict known() const; // all answers: on the host from its progress, on a client as received
    Dict data;
};
