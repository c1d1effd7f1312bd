// After a win the host's player chooses one of up to three things to unlock. If the popup is closed without a
// choice, it opens again with the next visit to the hall.
#pragma once
#include "content/gamemode/unlockables/UnlockOption.h"
#include "engine/ui/PanelBox.h"
#include "gui/buttons/ReadingTime.h"
#include "systems/input/PopupInput.h"

class UnlockablesPanel : public PanelBox {
    NODE(UnlockablesPanel, PanelBox)
public:
    Signal<> proceed; // emitted when the cards have gone
    std::string selectedUnlockable;

    void init();
    void unlockableSelected(UnlockOption* option);
    void applyUnlockable(); // only the first call counts
    UnlockOption* getFirstPanel() const { return options.empty() ? nullptr : options[0]; }

private:
    void leave();
    ReadingTime reading; // of the chosen card
    std::vector<UnlockOption*> options;
};

class UnlockablesPopup : public Control, public PopupWithKeys {
    NODE(UnlockablesPopup, Control)
public:
    Signal<> proceed; // emitted when the choice is made and the cards have gone
    void onReady() override;
    PopupInput* makeKeys(int deviceId) override; // after the choice no key closes the popup
    void goOn();                                 // leads all players to the hall, which also ends this popup
};
