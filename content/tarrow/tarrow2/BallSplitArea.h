// A ring of blades about its Tarrow, for a second: each sphere that comes near becomes two smaller ones.
#pragma once
#include "content/tarrow/tarrow2/BallHandlerArea.h"
#include <string>

class AnimatedSprite;

class BallSplitArea : public BallHandlerArea {
    NODE(BallSplitArea, BallHandlerArea)
public:
    void start(const std::string& playerId);
    void catchSpheres();
    void countSphere(int generation);    // one was split, on whatever peer
    std::vector<int64_t> handledSpheres; // its own offspring, during this catch

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void bought(std::string owner, bool isOwned);
    void showState();
    double catchingFor = 0; // seconds left
    AnimatedSprite* sprite = nullptr;
};
