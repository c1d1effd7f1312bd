// Flakes; and ice that can grow over the view, from its edges on.
#pragma once
#include "content/weather/WeatherEffect.h"

class SnowFall : public WeatherEffect {
    NODE(SnowFall, WeatherEffect)
public:
    double frozen = 0; // 1: up to the middle
    void freeze(double strength) { frozen = strength; }
    void frame(double dt) override;
};
