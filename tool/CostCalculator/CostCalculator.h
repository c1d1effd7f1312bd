// What the upgrades that grow from one root cost, given those that must be among them: the others follow in
// the tree's order, without those that a lock rules out. Repeats cost what a run takes for them.
#pragma once
#include "systems/data/Upgrade.h"
#include "tool/shared/Tool.h"
#include <map>

class ItemList;
class NumberField;

class CostCalculator : public Tool {
    NODE(CostCalculator, Tool)
public:
    using Costs = std::vector<std::pair<std::string, double>>; // by resource
    using Roots = std::vector<std::pair<std::string, Ids>>;    // by type, "empty" for those that have none
    struct Choice {
        Ids bought, blacklist;
    };
    static Roots getRoots(bool invert = false);
    static Ids getUpgrades(const std::string& root); // in the order of their tiers
    static Choice getUpgradesAndBlacklist(const std::string& root, const Ids& requiredUpgrades = {});
    // With as many repeats as the fields say, or else as many as there may be at most.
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
    Node& addGroup(size_t index); // each type begins in a row of its own
    void buildUpgradeList();
    void buildLockList();
    static void addItem(ItemList& list, const std::string& id);

    std::string root;
    bool isChosen = false;                       // the empty root is one, too
    std::map<std::string, NumberField*> repeats; // by upgrade
    NumberField* mostRepeats = nullptr;
    ItemList *rootList = nullptr, *upgradeList = nullptr;
    Node* log = nullptr;
    Weak<Node> singles; // above all others, the last one first
};
