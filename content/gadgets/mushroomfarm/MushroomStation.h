// A station that grows a mushroom under a glass bell. The player who picks it gets a spore, which covers a
// tile in the mine with mycelium.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;

class MushroomStation : public CellarGadget, public SharedUse {
    NODE(MushroomStation, CellarGadget)
public:
    bool hasMushroom = true;   // a new station has a full-grown mushroom
    double timeUntilGrown = 0; // seconds; counted on the host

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
