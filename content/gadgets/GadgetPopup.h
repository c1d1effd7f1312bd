// A panel in the middle of a player's view, in which a gadget asks this player to choose something. In single
// player the game is paused meanwhile.
//   auto popup = makeScene<ForgePopup>("content/gadgets/forge/ForgePopup");
//   if (!popup->open(tarrow, {.staysOpen = true})) ...   // the player has no view here: the popup has ended
#pragma once
#include "engine/ui/PanelBox.h"
#include "gui/popup/SlidingPanel.h"
#include "systems/input/SelectionPopupInputProcessor.h"

class Tarrow;

// One of the choices. It is lit while it has the focus, and grey while it can't be chosen.
class PopupOption : public PanelBox, public SelectableOption {
    NODE(PopupOption, PanelBox)
public:
    Signal<> mouseSelected;
    bool canBeSelected() const override { return selectable; }
    void setSelectable(bool may);
    void onBuilt() override;

protected:
    void onInput(InputEvent& event) override;

private:
    void wear();
    bool selectable = false;
};

class GadgetPopup : public SlidingPanel, public OptionPopup {
    NODE(GadgetPopup, SlidingPanel)
public:
    struct Ways {
        bool staysOpen = false; // the popup stays open after a choice
    };
    bool open(Tarrow* tarrow, Ways ways);
    SelectableOption* getFocussedOption() const override;
    void onReady() override;

protected:
    virtual void chose(PopupOption&) {}
    virtual void closed() {} // called when the popup begins to slide out
    Vec2 shownPlace() const override { return ((outerSize() - size()) / 2).floor(); }

    std::vector<PopupOption*> options;
    Weak<Tarrow> tarrow; // the player who is asked

private:
    void moveIn();
    void moveOut();
    void dim(bool on) const;
    bool halts = false; // this popup has paused the game
};
