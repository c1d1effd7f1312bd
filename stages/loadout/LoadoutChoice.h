// A panel that stands in a room before a run: a player flies up to it and presses, or clicks it from afar. It
// changes nothing itself; its owner hears `select`, asks the host, and marks what the loadout then says.
#pragma once
#include "content/shared/Usable.h"
#include "engine/render/Texture.h"
#include "engine/ui/PanelBox.h"

class Label;
class Picture;

class LoadoutChoice : public PanelBox, public UsedByTarrows {
    NODE(LoadoutChoice, PanelBox)
public:
    std::string id;
    std::string team_exclusive; // the only team that may use it; empty: everybody
    bool hostOnly = false, selected = false, disabled = false;
    bool takesHolds = false; // a held press chooses as well
    bool toggleable = false; // a press on what is selected switches it off
    Signal<Tarrow*> select;  // none: clicked where all play with pads

    // Keys of texts; what is empty is not shown.
    void setChoice(const std::string& titleKey, const std::string& id, const Shared<Texture>& icon,
                   const std::string& hint = "");
    void setChoiceNoTr(const std::string& name, const std::string& hint = ""); // as players wrote them
    void setDescription(const std::string& hint);
    void set_enabled(bool enable);
    double glow() const { return filling; }

    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return takesHolds && useHit(tarrow); }

    void onBuilt() override;
    void onReady() override { fitUsable(); }
    void onInput(InputEvent& event) override;
    void frame(double dt) override;

private:
    Tarrow* mouseUser(); // who has the mouse, if it may be used by that player
    void fitUsable();
    Usable* usable = nullptr;
    Picture* picture = nullptr;
    Label *title = nullptr, *description = nullptr;
    Control *flash = nullptr, *lock = nullptr;
    double filling = 0; // 0 to 1: how much it glows under a Tarrow
    std::string_view shownStyle;
};
