// A lens around its Tarrow. Each sphere that it reaches in its first second implodes. Then it narrows, and
// stays until the cooldown is over. What is behind the lens looks pixelated.
#pragma once
#include "content/tarrow/tarrow2/BallHandlerArea.h"
#include <string>

class Shape;
class Sprite;

class BallExplodeArea : public BallHandlerArea {
    NODE(BallExplodeArea, BallHandlerArea)
public:
    int ballsExploded = 0; // spheres that have imploded since the lens opened
    void start(const std::string& playerId);
    void explode();
    void countSphere(); // called on every peer for each sphere that implodes

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void bought(std::string owner, bool isOwned);
    void disable();
    void setRadius(double radius);

    enum class State : uint8_t { Idle, Catching, Resting, Closing } state = State::Idle;
    double time = 0; // seconds since the lens began to open, or to close
    Shape* circle = nullptr;
    Sprite* lens = nullptr;
};
