// Calculates what the upgrades below one root of the upgrade tree cost together. Upgrades that the user
// selects are bought first, then the others by tier, except for those that a bought one locks. Repeated
// purchases cost as much as in a run.
#pragma once
#include "systems/data/Upgrade.h"
#include "tool/shared/Tool.h"
#include <map>

class ItemList;
class NumberField;

class CostCalculator : public Tool {
    NODE(CostCalculator, Tool)
public:
    using Costs = std::vector<std::pair<std::string, double>>; // resource and amount
    // The roots of the upgrade tree, in groups by type. The group "empty" contains the id "", which stands
    // for upgrades without a root.
    using Roots = std::vector<std::pair<std::string, Ids>>;
    struct Choice {
        Ids bought, blacklist;
    };
    static Roots getRoots(bool invert = false);
    static Ids getUpgrades(const std::string& root); // sorted by tier
    static Choice getUpgradesAndBlacklist(const std::string& root, const Ids& requiredUpgrades = {});
    // Repeats each upgrade as often as its own field says; without `useRepeatablesMap`, as often as the
    // common field says.
    Costs totalCost(const Ids& upgrades, bool useRepeatablesMap = true) const;

    void choose(const std::string& root);
    void generateSingleItem();
    void generateAllItems();
    void clearLog();
    void updateMaxRepeats();

    void onBuilt() override;
    void onReady() override;

private:
    void addToLog(Node& group, const std::string& root, const Ids& requiredUpgrades, bool isSingle);
    Node& addGroup(size_t index); // adds a grid for the results of one type
    void buildUpgradeList();
    void buildLockList();
    static void addItem(ItemList& list, const std::string& id);

    std::string root;
    bool isChosen = false; // tells whether a root is chosen, as the id of a chosen one may be empty
    std::map<std::string, NumberField*> repeats; // the field for the repeats of each upgrade
    NumberField* mostRepeats = nullptr;
    ItemList *rootList = nullptr, *upgradeList = nullptr;
    Node* log = nullptr;
    Weak<Node> singles; // results of single roots, above those of all roots
};
