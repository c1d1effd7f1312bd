// Meteors: many distant streaks, and about every second a near one that may burst behind the hills.
#pragma once
#include "content/weather/WeatherEffect.h"
#include "engine/math/Random.h"

class MeteorShower : public WeatherEffect {
    NODE(MeteorShower, WeatherEffect)
public:
    void setSeed(uint32_t seed) override;
    void frame(double dt) override;

private:
    Random dice;
    double untilNext = 0;
};

class Meteor : public Node2D {
    NODE(Meteor, Node2D)
public:
    bool canExplode = false; // may burst when it has fallen to the height of the MeteorShower's node
    void initialize(Random& dice);
    void onBuilt() override;
    void frame(double dt) override;

private:
    Vec2 velocity; // pixels a second
};
