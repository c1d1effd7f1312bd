// The pictures of a kind of weather in one view. They fade in and out. The child "Far" is drawn behind the
// nearer hills.
#pragma once
#include "engine/math/Noise.h"
#include "engine/render/Sprite.h"

class ParallaxBG;

class WeatherEffect : public Node2D {
    NODE(WeatherEffect, Node2D)
public:
    std::string farSlot;             // the backdrop's slot for the child "Far", such as "fogfar"
    double fadeIn = 10, fadeOut = 3; // seconds
    double gusts = 0;                // share of the particles that is missing between gusts

    virtual void setSeed(uint32_t seed);
    void startWeather(ParallaxBG& background, const std::string& slots);
    void stop(); // fades out and ends
    void frame(double dt) override;

private:
    Weak<Node2D> far;
    Noise wind;
    double time = 0;
};

// A picture, repeated side by side, that moves with the wind.
class WeatherSheet : public Sprite {
    NODE(WeatherSheet, Sprite)
public:
    Vec2 speeds; // slowest and fastest; with `turns` the picture may go in either direction
    bool turns = false;
    void choose(class Random& dice);
    void frame(double dt) override;

private:
    double speed = 0;
};

class Tornado : public Node2D { // a distant tornado that moves from side to side
    NODE(Tornado, Node2D)
public:
    void frame(double dt) override;

private:
    double time = 0;
};
