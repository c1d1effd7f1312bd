// The upgrades that teams and players have, and those that they can buy. Kolvs, Tarrows, gadgets, rewards and
// purchases are all added by `addUpgrade`.
//
// Ids, limits and slots begin with their owner: "team1.shield", "player2.mining". A limit is a condition such
// as "multipletarrows", which the run opens if it is met. An upgrade is available, which means shown in the
// tree, if its predecessors are available and its limits are open. It can be bought once its predecessors are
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
    using Costs = std::vector<std::pair<std::string, int>>;                    // resource and amount
    using Placed = std::map<std::string, Node*, std::less<>>;                  // added nodes by slot
    Signal<std::string, std::string, std::string> upgradeBought, upgradeError; // id, team, player
    Signal<std::string, std::string> upgradeAdded;                             // id, team

    KeyTable<UpgradeRecord> upgrades; // available and bought upgrades
    Ids boughtUpgrades;               // ids of all added upgrades, in order; some were never bought
    Ids lockedUpgrades, upgradeLimits;
    Ids availableTechSlots;                    // a slot with several free places is listed several times
    std::map<std::string, Ids> addedGadgetIds; // by team, in the order in which they were added

    // ---- buying, see Buying.cpp; upgradeBought and upgradeError tell the result ----
    void buyUpgrade(const std::string& id, const std::string& teamId, const std::string& playerId);
    bool canAfford(const Costs& costs, Text teamId) const;
    bool pay(const Costs& costs, const std::string& teamId); // only on the host; false if too poor
    bool requestUpgrade(const std::string& id, const std::string& teamId); // only on the host: pays the price
    // True while a client waits for the host to answer its purchase.
    bool clientUpgradePending = false;

    // ---- adding, see Adding.cpp ----
    // Only on the host: adds an upgrade on all peers.
    void serverAddUpgrade(const std::string& id, const std::string& teamId);
    // Adds an upgrade on this peer: takes slots, adds scenes, and on the host changes properties. The id may
    // lack its owner: "shield" for "team1" adds "team1.shield".
    Placed addUpgrade(const std::string& id, const std::string& owner = "");
    void trackAdditionalGadget(const std::string& id, const std::string& teamId);
    static std::string extractPlayerIdFromItemId(Text itemId); // "" for ids that belong to a team

    // ---- what is available, see Availability.cpp ----
    void updateAvailableUpgrades(const std::string& owner); // call it after each change of upgrades or limits
    bool isUpgradeAddable(Text id, const std::string& team = "") const;
    void addAssignmentRewardUpgrades();
    void lockUpgrade(const std::string& id) { lockedUpgrades.push_back(id); }
    void setUpgradeLimitAvailable(const std::string& limit);
    void removeAvailableUpgradeLimit(const std::string& limit);
    bool isUpgradeLimitAvailable(Text limit) const { return holds(upgradeLimits, limit); }
    // Do limits exclude the upgrade from this run? `ignoreSelf` skips a limit with the upgrade's own id.
    bool isUpgradeLimited(const Upgrade& record, bool ignoreSelf = false) const {
        return isUpgradeLimitedBy(record, upgradeLimits, ignoreSelf);
    }
    bool isUpgradeLimitedBy(const Upgrade& record, const Ids& limits, bool ignoreSelf = false) const;
    bool areUpgradeSlotsAvailable(const Upgrade& record) const;
    static bool isTarrowGadgetSupplement(const Upgrade& record); // true for supplements of a worn gadget
    static bool isTarrowsuitSupplement(const Upgrade& record);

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
