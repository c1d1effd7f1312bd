// A lens about its Tarrow that widens for a second: each sphere in it implodes. What lies behind it is seen
// coarsely.
#pragma once
#include "content/tarrow/tarrow2/BallHandlerArea.h"
#include <string>

class Shape;
class Sprite;

class BallExplodeArea : public BallHandlerArea {
    NODE(BallExplodeArea, BallHandlerArea)
public:
    int ballsExploded = 0; // this time
    void start(const std::string& playerId);
    void explode();
    void countSphere(); // one has imploded, on whatever peer

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void bought(std::string owner, bool isOwned);
    void disable();
    void setRadius(double radius);

    enum class State : uint8_t { Idle, Catching, Resting, Closing } state = State::Idle;
    double time = 0; // seconds since it opened, or since it closes
    Shape* circle = nullptr;
    Sprite* lens = nullptr;
};
