// Grows a mushroom under a glass bell. Who picks it gets a spore, for a tile of their own choice in the mine.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;

class MushroomStation : public CellarGadget, public SharedUse {
    NODE(MushroomStation, CellarGadget)
public:
    bool hasMushroom = true;   // a new one has grown already
    double timeUntilGrown = 0; // seconds, on the host

    bool canUse(Tarrow*, int) const override { return hasMushroom; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void showState(bool atOnce);
    void breathe();
    void setGrowthTime(double now, double before);
    AnimatedSprite* sprite = nullptr;
};
