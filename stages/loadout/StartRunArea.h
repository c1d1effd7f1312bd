// The area from which a run starts. Its bar shows how many of the players are inside; once it is full, one of
// them can start the run.
#pragma once
#include "content/shared/Usable.h"
#include "engine/ui/PanelBox.h"

class ColourRect;
class Label;
class SoundPlayer;

class StartRunArea : public PanelBox, public UsedByTarrows {
    NODE(StartRunArea, PanelBox)
public:
    bool disabled = false;
    bool clientOnlyMode = false; // true: only players of this machine have to be inside
    double filling = 0;          // from 0 to 100
    Signal<> select;

    // The title says what is missing. The note, which isn't translated, says more about it.
    void setChoice(const std::string& titleKey);
    void setNote(const std::string& text);
    void setEnabled(bool enable);
    bool isAnyPeerOutsideStartButton() const; // machines without a Tarrow count as outside
    static void shake(Control& bar, double amount);

    bool canFocusUse(Tarrow*) override { return !disabled; }
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow*) override { return false; }

    void onBuilt() override;
    void onInput(InputEvent& event) override;
    void onReady() override { fitUsable(); }
    void frame(double dt) override;

private:
    size_t needed() const;
    size_t inside() const;
    void fitUsable();
    void shakeBar(); // shows that a player is missing
    Usable* usable = nullptr;
    Label *title = nullptr, *note = nullptr,
          *hint = nullptr;   // `hint` asks players to come in, and counts them
    Control* keys = nullptr; // shown only while pressing them starts the run
    ColourRect* bar = nullptr;
    SoundPlayer* allReadySound = nullptr;
};
