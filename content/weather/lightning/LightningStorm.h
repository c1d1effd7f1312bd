// Bolts of lightning from the clouds. The WeatherSystem decides when and where they strike.
#pragma once
#include "content/weather/WeatherEffect.h"
#include "engine/math/Random.h"

class LightningStorm : public WeatherEffect {
    NODE(LightningStorm, WeatherEffect)
public:
    void strike(Vec2 end, Random dice, bool flashes); // `end`: a position in the world

private:
    void branch(Node* parent, Vec2 at, double way, int depth, Random& dice);
};
