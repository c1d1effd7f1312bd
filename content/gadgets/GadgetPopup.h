// What a gadget asks one of its users: a panel in the middle of that player's view, with things to choose
// from. Who plays alone has all the time for it: the game stands still.
//   auto popup = makeScene<ForgePopup>("content/gadgets/forge/ForgePopup");
//   if (!popup->open(tarrow, {.staysOpen = true})) ...   // there is no such view, and it has ended
#pragma once
#include "engine/ui/PanelBox.h"
#include "gui/popup/SlidingPanel.h"
#include "systems/input/SelectionPopupInputProcessor.h"

class Tarrow;

// One of the choices: lit while it has the focus, and grey while it can't be chosen.
class PopupOption : public PanelBox, public SelectableOption {
    NODE(PopupOption, PanelBox)
public:
    Signal<> mouse_selected;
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
        bool staysOpen = false; // after a choice
    };
    bool open(Tarrow* tarrow, Ways ways);
    SelectableOption* getFocussedOption() const override;
    void onReady() override;

protected:
    virtual void chose(PopupOption&) {}
    virtual void closed() {} // the game goes on again
    Vec2 shownPlace() const override { return ((outerSize() - size()) / 2).floor(); }

    std::vector<PopupOption*> options;
    Weak<Tarrow> tarrow; // the player who is asked

private:
    void moveIn();
    void moveOut();
    void dim(bool on) const;
    bool halts = false; // the game stands still for it
};
