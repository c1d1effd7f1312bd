// The furnace's chimney behind the hull. It shows from afar what burns below: orange flames for iron, blue
// ones for water, and always smoke.
#pragma once
#include "engine/math/Noise.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"

class AnimatedSprite;
class Particles;

class FurnaceChimney : public Node2D, public Owned {
    NODE(FurnaceChimney, Node2D)
public:
    static constexpr double DEFAULT_EMISSION = 0.2;
    void onReady() override;
    void frame(double dt) override;

private:
    void setBurning(std::string flame, bool burns);
    void updateEmission();

    Noise windDir{.seed = 3, .frequency = 0.3}, windDir2{.seed = 8, .frequency = 0.3};
    double prevEmission = DEFAULT_EMISSION, time = 0;
    Particles* smoke = nullptr;
};
