// The Kolv's health: a bar whose length is the greatest possible health. It also shows the effect of a repair
// that the player looks at in the upgrade tree.
#pragma once
#include "content/hud/HudElement.h"

class HealthMeter : public HudElement {
    NODE(HealthMeter, HudElement)
public:
    static constexpr int HEALTH_PER_PIXEL = 41;
    double potentialRepair = 0;

    struct Bars { // widths in pixels
        double length = 0, health = 0, repair = 0, overRepair = 0;
    };
    const Bars& bars() const { return shown; }

    void init() override;
    void frame(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    void setHealth(Value now, Value before);
    void setMost(double most);
    void setPotentialRepair(double amount);
    double health() const { return Data->ofOr(teamId, ".kolv.health", 0).real(); }
    Value most() const { return Data->ofOr(teamId, ".kolv.maxhealth", 0); }
    void keepWithin(double most);
    void updateBars();
    void flash();

    Bars shown;
    double pulse = 0; // phase of the pulsing light, in seconds
};
