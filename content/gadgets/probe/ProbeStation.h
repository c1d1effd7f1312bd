// A station that refills probes. It holds the player's Tarrow while its coil runs up and down.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class ProbeStation : public CellarGadget, public SharedUse {
    NODE(ProbeStation, CellarGadget)
public:
    bool canUse(Tarrow* tarrow, int) const override;
    void used(Tarrow* tarrow, int what) override;
    void onReady() override;
    void onLeave() override;
    void frame(double dt) override;
    void physicsStep(double dt) override;

private:
    void setWanted(bool wanted);
    void openPlace() const;
    void moveUp() const;
    void letGo();

    Weak<Tarrow> held;
    double time = 0; // seconds for which the Tarrow has been held
};
