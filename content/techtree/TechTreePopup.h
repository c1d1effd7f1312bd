// The popup in which a player buys upgrades: the tree, the stock, and the price and effects of the selected
// upgrade. It is made anew each time that the player opens it.
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"

class Label;
class TechPanel;
class TechTree;

class TechTreePopup : public PanelBox, public LocaleListener, public GamepadListener {
    NODE(TechTreePopup, PanelBox)
public:
    std::string teamId, playerId;
    Ids rootsToIgnore; // roots that get no row in the tree; must be set before the popup is added
    bool isIn = false;
    // Keys can buy only after the animation, as the press that opened the popup must not buy.
    bool animationDone = false;
    Weak<TechPanel> focussedPanel;
    Colour defaultFontColor;

    void moveIn();
    void moveOut(); // closes it for good
    void focus();
    void buyUpgrade();
    TechPanel* getFocussedTechPanel() const { return focussedPanel; }
    void setFocussedTechPanel(TechPanel* panel);
    void updateCostLabels();

    void onBuilt() override;
    void onReady() override;
    void onLocaleChanged() override;
    void onInputMethodChanged() override;

private:
    void showStock(std::string label, int64_t amount);
    void showAlarm(bool isAttacked);
    void onTechTreeTechFocussed(TechPanel* panel);
    void flashMissing(TechPanel* panel);
    void addRow(const struct PropertyRow& row);
    double hiddenHeight() const;
    void fit();

    TechTree* techTree = nullptr;
    Node* bonusSection = nullptr;
};
