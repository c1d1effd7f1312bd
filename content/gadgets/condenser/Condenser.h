// Makes water out of the damp air of the cellar, a unit at a time, and keeps a little of it for whoever comes
// by.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;

class Condenser : public CellarGadget, public SharedUse {
    NODE(Condenser, CellarGadget)
public:
    bool producing = false;
    uint8_t resourceCount = 1; // a new one holds a unit

    bool canUse(Tarrow*, int) const override { return resourceCount > 0; }
    void used(Tarrow* tarrow, int what) override; // takes all of it
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    double shareOfWave(std::string_view key) const; // in seconds
    void setStorage(int units);
    void setGrowthTime(double share);
    void collect(double dt);
    void produce(double dt);
    void overchargeOthers();
    void changed();
    void show();

    double growth = 0, grownAfter = 0; // of the unit under way
    double additionalGrownAfter = 0;   // until it goes on, after an overcharge
    double autoCollectDelay = 0;       // since the newest unit came
    int shownCount = -1;               // the number of units shown last; below 0 before the first time
    AnimatedSprite* sprite = nullptr;
};
