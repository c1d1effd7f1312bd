// Calculates what all upgrades of one root cost. Chosen ones are included, and the others follow in the
// tree's order, without those that a lock excludes. Repeated purchases cost as much as in a run.
#pragma once
#include "systems/data/Upgrade.h"
#include "tool/shared/Tool.h"
#include <map>

class ItemList;
class NumberField;

class CostCalculator : public Tool {
    NODE(CostCalculator, Tool)
public:
    using Costs = std::vector<std::pair<std::string, double>>; // price of each resource
    // ids by type; "empty" for upgrades without a type
    using Roots = std::vector<std::pair<std::string, Ids>>;
    struct Choice {
        Ids bought, blacklist;
    };
    static Roots getRoots(bool invert = false);
    static Ids getUpgrades(const std::string& root); // sorted by tier
    static Choice getUpgradesAndBlacklist(const std::string& root, const Ids& requiredUpgrades = {});
    // Counts the repeats typed into the fields; without `useRepeatablesMap` the most that are possible.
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
    bool isChosen = false;                       // needed as the empty root can be chosen, too
    std::map<std::string, NumberField*> repeats; // number of repeats for each upgrade
    NumberField* mostRepeats = nullptr;
    ItemList *rootList = nullptr, *upgradeList = nullptr;
    Node* log = nullptr;
    Weak<Node> singles; // results of single roots, above those of all roots
};
