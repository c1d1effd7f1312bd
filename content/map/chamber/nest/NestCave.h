// A nest in a hollow of the rock. Whoever looks into it first takes the egg along.
#pragma once
#include "content/caves/Cave.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;
class Timer;

class NestCave : public Cave, public SharedUse {
    NODE(NestCave, Cave)
public:
    bool hasEgg = true;

    void updateUsedTileCoords() override { tileCoords = {{0, 0}, {1, 0}, {0, 1}, {1, 1}}; }
    bool canUse(Tarrow*, int) const override { return hasEgg; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;

protected:
    void startVoice() override;

private:
    void giveEgg();
    void showEmpty(); // at once and silently

    AnimatedSprite* sprite = nullptr;
    Timer* eggDelay = nullptr; // from the hand in the nest to the egg in the hand
    Weak<Tarrow> taker;
};
