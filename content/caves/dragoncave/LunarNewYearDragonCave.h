// A cave for the lunar new year. A paper dragon wakes when it gets a piece of sand. It lights the lantern,
// flies off, and leaves an egg.
#pragma once
#include "content/caves/FindCave.h"

class AnimatedSprite;
class ResourceGrabber;

class LunarNewYearDragonCave : public FindCave {
    NODE(LunarNewYearDragonCave, FindCave)
public:
    bool needsCobalt = true;
    bool canUse(Tarrow*, int) const override { return hasFind && isLit; }
    void used(Tarrow* tarrow, int what) override;
    void onRevealed() override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;

protected:
    void showState() override;

private:
    void fed();
    void playResourceGrabbedVisuals();
    void frameShown(int frame);

    bool isLit = false; // the dragon has lit the lantern
    Weak<AnimatedSprite> dragon;
    ResourceGrabber* grabber = nullptr;
};
