// Where a player spends what the team has brought home: the tree, the stock, and what the chosen upgrade
// costs and brings. Each visit to a station has a new one.
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"

class Label;
class TechPanel;
class TechTree;

class TechTreePopup : public PanelBox, public LocaleListener {
    NODE(TechTreePopup, PanelBox)
public:
    std::string teamId, playerId;
    Ids rootsToIgnore; // set before it comes into the tree
    bool isIn = false;
    bool animationDone = false; // keys buy from then on: the press that opened it must not
    Weak<TechPanel> focussedPanel;
    Colour defaultFontColor;

    void moveIn();
    void moveOut(); // for good
    void focus();
    void buyUpgrade();
    TechPanel* getFocussedTechPanel() const { return focussedPanel; }
    void setFocussedTechPanel(TechPanel* panel);
    void updateCostLabels();

    void onBuilt() override;
    void onReady() override;
    void onLocaleChanged() override;

private:
    void showStock(std::string label, int64_t amount);
    void _on_TechTree_techFocussed(TechPanel* panel);
    void flashMissing(TechPanel* panel);
    void addRow(const struct PropertyRow& row);
    double hiddenHeight() const;
    void fit();

    TechTree* techTree = nullptr;
    Node* bonusSection = nullptr;
};
