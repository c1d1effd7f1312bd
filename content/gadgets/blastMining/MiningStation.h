// Presses charges, a pack at a time. A row of flames tells how far it has come.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;

class MiningStation : public CellarGadget, public SharedUse {
    NODE(MiningStation, CellarGadget)
public:
    bool hasMine = true; // a new one holds a pack; without one the next is on its way

    bool canUse(Tarrow*, int) const override { return hasMine; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setBombSize();
    void showState();
    void showFlames(bool loud);

    double growth = 0, grownAfter = 0; // seconds
    std::vector<AnimatedSprite*> flames;
};
