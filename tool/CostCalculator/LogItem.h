// One result of the cost calculator: the root, its price, the upgrades that had to be included, and those
// that they exclude.
#pragma once
#include "engine/ui/PanelBox.h"
#include "tool/CostCalculator/CostCalculator.h"

class Picture;

class LogItem : public PanelBox {
    NODE(LogItem, PanelBox)
public:
    void buildName(const std::string& root);
    void buildCosts(const CostCalculator::Costs& costs);
    void buildRequired(const Ids& requiredUpgrades) { buildIcons("Required", requiredUpgrades); }
    void buildBlacklist(const Ids& blacklist) { buildIcons("Blacklist", blacklist); }

    static constexpr double SMALL_ICON = 0.5;
    static Shared<Texture> loadIcon(const std::string& name);
    static Picture* addIcon(Node& box, const std::string& id); // the id appears below the pointer

    void onBuilt() override;

private:
    void buildIcons(const std::string& part, const Ids& ids);
};
