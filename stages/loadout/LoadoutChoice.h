// A panel in the rooms before a run. Players use it with their Tarrow or click it. It changes nothing itself:
// the code that makes it must connect `select`, ask the host, and mark the panel when the new loadout
// arrives.
#pragma once
#include "content/shared/Usable.h"
#include "engine/render/Texture.h"
#include "engine/ui/PanelBox.h"
#include "gui/buttons/ReadingTime.h"

class Label;
class Picture;

class LoadoutChoice : public PanelBox, public UsedByTarrows {
    NODE(LoadoutChoice, PanelBox)
public:
    std::string id;
    std::string teamExclusive; // the only team that may use it; empty: everybody
    bool hostOnly = false, selected = false, disabled = false;
    bool takesHolds = false; // a held button also chooses
    bool toggleable = false; // using it while selected switches it off
    Signal<Tarrow*> select;  // the Tarrow that used the panel; nullptr for a click while all play with pads

    // Text keys; empty ones aren't shown.
    void setChoice(const std::string& titleKey, const std::string& id, const Shared<Texture>& icon,
                   const std::string& hint = "");
    void setChoiceNoTr(const std::string& name, const std::string& hint = ""); // shown untranslated
    void setDescription(const std::string& hint);
    void setEnabled(bool enable);
    double glow() const { return filling; }

    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return takesHolds && useHit(tarrow); }

    void onBuilt() override;
    void onReady() override { fitUsable(); }
    void onInput(InputEvent& event) override;
    void frame(double dt) override;

private:
    // the Tarrow of the player with the mouse; nullptr if that player may not use the panel
    Tarrow* mouseUser();
    void fitUsable();
    Usable* usable = nullptr;
    Picture* picture = nullptr;
    Label *title = nullptr, *description = nullptr;
    Control *flash = nullptr, *lock = nullptr;
    ReadingTime reading; // before its end, the player can't switch off what the last press has switched on
    double filling = 0;  // from 0 to 1: how strongly the panel glows
    // False if the view has moved the panel under a resting pointer: then a click is for the Tarrow.
    bool isPointedAt = false;
    std::string_view shownStyle;
};
