// After a win the players choose one of up to three things. Closing the popup without a choice keeps the same three.
#pragma once
#include "content/gamemode/unlockables/UnlockOption.h"
#include "engine/ui/PanelBox.h"

class UnlockablesPanel : public PanelBox {
    NODE(UnlockablesPanel, PanelBox)
public:
    Signal<> proceed; // the cards have gone, and the choice holds
    std::string selectedUnlockable;

    void init();
    void unlockableSelected(UnlockOption* option);
    void applyUnlockable(); // once
    UnlockOption* getFirstPanel() const { return options.empty() ? nullptr : options[0]; }

private:
    void leave();
    std::vector<UnlockOption*> options;
};

class UnlockablesPopup : public Control {
    NODE(UnlockablesPopup, Control)
public:
    Signal<> proceed; // on to the next run
    void onReady() override;
    void goOn(); // whoever opened it has closed its keys
};
