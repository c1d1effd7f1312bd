// Where the players gather to set off. It fills up as far as they are all inside; once it is full, one of
// them presses.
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
    bool clientOnlyMode = false; // only those of this machine count
    double filling = 0;          // to 100
    Signal<> select;

    void setChoice(const std::string& titleKey);
    void set_enabled(bool enable);
    bool isAnyPeerOutsideStartButton() const; // one who has no Tarrow yet as well
    static void shake(Control& bar, double amount);

    bool canFocusUse(Tarrow*) override { return !disabled; }
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow*) override { return false; }

    void onBuilt() override;
    void onReady() override { fitUsable(); }
    void frame(double dt) override;

private:
    size_t needed() const;
    size_t inside() const;
    void fitUsable();
    void shakeBar(); // somebody is missing
    Usable* usable = nullptr;
    Label* title = nullptr;
    Control *hint = nullptr, *keys = nullptr; // to come in, and then to press
    ColourRect* bar = nullptr;
    SoundPlayer* allReadySound = nullptr;
};
