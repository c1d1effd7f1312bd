// What the teams and players of a run have, and what they can buy. Kolv, Tarrow, gadget, reward or purchase:
// everything joins the run through `addUpgrade`.
//
// Ids, limits and slots bear their owner: "team1.shield", "player2.mining". An upgrade is available, and seen
// in the tree, once what it builds on is available and its limits are open. It can be bought once that is
// bought.
#pragma once
#include "engine/scene/Node.h"
#include "systems/data/KeyTable.h"
#include "systems/data/Upgrade.h"
#include <map>

class RunUpgrades : public Node {
    NODE(RunUpgrades, Node)
public:
    using Text = std::string_view;
    using Costs = std::vector<std::pair<std::string, int>>;                    // by resource
    using Placed = std::map<std::string, Node*, std::less<>>;                  // by slot
    Signal<std::string, std::string, std::string> upgradeBought, upgradeError; // id, team, player
    Signal<std::string, std::string> upgradeAdded;                             // id, team

    KeyTable<UpgradeRecord> upgrades; // available and bought ones
    Ids boughtUpgrades;               // in order
    Ids lockedUpgrades, upgradeLimits;
    Ids availableTechSlots;                    // one entry for each free place
    std::map<std::string, Ids> addedGadgetIds; // by team, in the order in which they were placed

    // ---- buying, see Buying.cpp: the outcome comes as a signal ----
    void buyUpgrade(const std::string& id, const std::string& teamId, const std::string& playerId);
    bool canAfford(const Costs& costs, Text teamId) const;
    bool pay(const Costs& costs, const std::string& teamId);               // on the host; false if it can't
    bool requestUpgrade(const std::string& id, const std::string& teamId); // on the host: pays its price
    bool _clientUpgradePending = false;                                    // one request at a time

    // ---- adding, see Adding.cpp ----
    void serverAddUpgrade(const std::string& id, const std::string& teamId); // on the host, for all peers
    // On this peer: takes slots, changes properties, places scenes. A plain id becomes the owner's.
    Placed addUpgrade(const std::string& id, const std::string& owner = "");
    void trackAdditionalGadget(const std::string& id, const std::string& teamId);
    static std::string extractPlayerIdFromItemId(Text itemId); // "" for a team's

    // ---- what is available, see Availability.cpp ----
    void updateAvailableUpgrades(const std::string& owner); // after whatever may have changed it
    bool isUpgradeAddable(Text id, const std::string& team = "") const;
    void addAssignmentRewardUpgrades();
    void lockUpgrade(const std::string& id) { lockedUpgrades.push_back(id); }
    void setUpgradeLimitAvailable(const std::string& limit);
    void removeAvailableUpgradeLimit(const std::string& limit);
    bool isUpgradeLimitAvailable(Text limit) const { return holds(upgradeLimits, limit); }
    // Is it kept out of the run? With `ignoreSelf` a limit of its own name doesn't count.
    bool isUpgradeLimited(const Upgrade& record, bool ignoreSelf = false) const {
        return isUpgradeLimitedBy(record, upgradeLimits, ignoreSelf);
    }
    bool isUpgradeLimitedBy(const Upgrade& record, const Ids& limits, bool ignoreSelf = false) const;
    bool areUpgradeSlotsAvailable(const Upgrade& record) const;
    static bool _isTarrowGadgetSupplement(const Upgrade& record); // for a gadget that a Tarrow wears
    static bool _isTarrowsuitSupplement(const Upgrade& record);

protected:
    void clearUpgrades();

private:
    struct Found {
        UpgradeRecord record{};
        std::string playerId{};
        bool isPresent = false;
    };
    Found findRecord(const std::string& id, const std::string& owner) const;
    static UpgradeRecord recordFor(const Found& found, const std::string& owner);
    void take(Upgrade& record);
    Node* place(const std::string& scene, const std::string& slot, const std::string& id,
                const std::string& owner);
    bool placeNode(Node* node, const std::string& slot, const std::string& playerId,
                   const std::string& owner) const;

    void addAvailableUpgrades(const std::string& owner);
    void dropUnreachable(const std::string& owner);

    void remoteBuyUpgrade(std::string id, std::string teamId, std::string playerId);
    void remoteUpgradeBought(std::string id, std::string teamId, std::string playerId);
    void remoteUpgradeError(std::string id, std::string teamId, std::string playerId);
    void remoteAddUpgrade(std::string id, std::string teamId);
};
