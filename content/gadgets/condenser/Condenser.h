// A station that makes water out of damp air, a unit at a time, and stores a few units until a player takes
// them.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;

class Condenser : public CellarGadget, public SharedUse {
    NODE(Condenser, CellarGadget)
public:
    bool producing = false;
    uint8_t resourceCount = 1; // a new condenser holds one unit

    bool canUse(Tarrow*, int) const override { return resourceCount > 0; }
    void used(Tarrow* tarrow, int what) override; // takes all units
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    // Returns a property in seconds that is given as a share of the break between two waves.
    double shareOfWave(std::string_view key) const;
    void setStorage(int units);
    void setGrowthTime(double share);
    void collect(double dt);
    void produce(double dt);
    void overchargeOthers();
    void changed();
    void show();

    double growth = 0, grownAfter = 0; // seconds for the next unit of water: so far, and in all
    double additionalGrownAfter = 0;   // seconds left in which it makes no water, after an overcharge
    double autoCollectDelay = 0;       // seconds since the newest unit, if an upgrade collects the water
    int shownCount = -1;               // the number of units shown last; below 0 before the first time
    AnimatedSprite* sprite = nullptr;
};
