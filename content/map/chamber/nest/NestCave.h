// A nest in a hollow of the rock. The first player who reaches it gets the egg.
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
    void showEmpty(); // at once and without sounds

    AnimatedSprite* sprite = nullptr;
    Timer* eggDelay = nullptr; // from the reach into the nest until the player gets the egg
    Weak<Tarrow> taker;
};
