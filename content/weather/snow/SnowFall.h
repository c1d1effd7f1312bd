// Snow, and ice that can grow over the view from its edges.
#pragma once
#include "content/weather/WeatherEffect.h"

class SnowFall : public WeatherEffect {
    NODE(SnowFall, WeatherEffect)
public:
    double frozen = 0; // how far the ice has grown: 0 none, 1 to the middle of the view
    void freeze(double strength) { frozen = strength; }
    void frame(double dt) override;
};
