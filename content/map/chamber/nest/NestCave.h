// A nest in a hollow of the rock. Whoever looks into it first takes the egg along.
#pragma once
#include "content/caves/Cave.h"
#include "content/shared/Usable.h"

class AnimatedSprite;
class NestCaveSynchronizer;
class Timer;

class NestCave : public Cave, public UsedByTarrows {
    NODE(NestCave, Cave)
public:
    NestCaveSynchronizer* synchronizer = nullptr;
    bool hasEgg = true;
    Signal<Tarrow*> hit; // a player of this machine reaches into it

    void registerHit(const std::string& playerId); // the host says: that one was first
    void showEmpty();                              // its egg was taken before

    void updateUsedTileCoords() override { tileCoords = {{0, 0}, {1, 0}, {0, 1}, {1, 1}}; }
    void onRevealed() override;
    bool canFocusUse(Tarrow*) override { return hasEgg; }
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return useHit(tarrow); }
    Dict serialize() const override;
    void deserialize(const Dict& data) override;
    void onBuilt() override;

private:
    void giveEgg();

    AnimatedSprite* sprite = nullptr;
    Timer* eggDelay = nullptr; // from the hand in the nest to the egg in the hand
    std::string taker;
};
