// What one view shows of a weather: pictures alone, which come and go softly. Its child "Far" goes behind the hills.
#pragma once
#include "engine/math/Noise.h"
#include "engine/render/Sprite.h"

class ParallaxBG;

class WeatherEffect : public Node2D {
    NODE(WeatherEffect, Node2D)
public:
    std::string farSlot;             // "fogfar"
    double fadeIn = 10, fadeOut = 3; // seconds
    double gusts = 0;                // so much fewer drops fall between them

    virtual void set_seed(uint32_t seed);
    void start_weather(ParallaxBG& background, const std::string& slots);
    void stop(); // and ends
    void frame(double dt) override;

private:
    Weak<Node2D> far;
    Noise wind;
    double time = 0;
};

// A picture without end that the wind drives past.
class WeatherSheet : public Sprite {
    NODE(WeatherSheet, Sprite)
public:
    Vec2 speeds; // one between the two, and to either side if `turns`
    bool turns = false;
    void choose(class Random& dice);
    void frame(double dt) override;

private:
    double speed = 0;
};

class Tornado : public Node2D { // wanders to and fro far away
    NODE(Tornado, Node2D)
public:
    void frame(double dt) override;

private:
    double time = 0;
};
