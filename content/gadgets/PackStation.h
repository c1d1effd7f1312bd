// A station that makes packs of something and hands them out at a press. It works only between the waves.
//   MiningStation() : PackStation("mine", ".blastmining.bombs", ".blastmining.growthtime") {}
// The arguments: the type of drop in the pack, the property with the number of pieces, and the property with
// the time that a pack takes, as a multiple of the time between two waves.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class PackStation : public CellarGadget, public SharedUse {
    NODE(PackStation, CellarGadget)
public:
    PackStation(const char* product = "", const char* countKey = "", const char* timeKey = "")
        : product(product), countKey(countKey), timeKey(timeKey) {}
    bool isReady = true; // a new station holds a pack; while it is false, the next pack is being made

    bool canUse(Tarrow*, int) const override { return isReady; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onReady() override;
    void frame(double dt) override;

protected:
    int count() const;
    virtual void showState() {}    // shows whether a pack is ready, and how large it is
    virtual void showProgress() {} // called in each frame in which work on a pack goes on
    double progress() const { return isReady ? 1 : grownAfter > 0 ? growth / grownAfter : 0; }
    virtual void present(); // plays the sound and the animation of a new pack

private:
    const std::string product, countKey, timeKey;
    double growth = 0, grownAfter = 0; // seconds of work on the next pack: so far, and in all
};
