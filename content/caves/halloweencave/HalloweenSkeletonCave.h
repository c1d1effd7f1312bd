// The bones of a lost Tarrow, in its suit. Only a Tarrow of the same kind can use them: it is drawn to them,
// and leaves in that suit.
#pragma once
#include "content/caves/FindCave.h"

class AnimatedSprite;

class HalloweenSkeletonCave : public FindCave {
    NODE(HalloweenSkeletonCave, FindCave)
public:
    bool canUse(Tarrow* tarrow, int what) const override;
    void used(Tarrow* tarrow, int what) override;
    void onRevealed() override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onLeave() override { letGo(); }

private:
    void takeSkeleton();
    void frameShown(int frame);
    void letGo();

    Weak<Tarrow> taker;
    AnimatedSprite* explosion = nullptr;
};
