// A ring of blades around its Tarrow that lasts for a second. Spheres that touch it are split into two
// smaller ones, unless they are too small already.
#pragma once
#include "content/tarrow/tarrow2/BallHandlerArea.h"
#include <string>

class AnimatedSprite;

class BallSplitArea : public BallHandlerArea {
    NODE(BallSplitArea, BallHandlerArea)
public:
    void start(const std::string& playerId);
    void catchSpheres();
    void countSphere(int generation); // called on every peer for each sphere that is split
    // Ids of the spheres that this ring has made by splitting others. It doesn't split them again.
    std::vector<int64_t> handledSpheres;

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void bought(std::string owner, bool isOwned);
    void showState();
    double catchingFor = 0; // seconds left
    AnimatedSprite* sprite = nullptr;
};
