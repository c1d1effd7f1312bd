// What is left of a sphere that implodes: a dark point that sucks in dust, then three bright rays that eat
// into the rock around it while they turn. The host alone does the damage.
#pragma once
#include "content/tarrow/tarrow2/SteadyDamage.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/data/SaveRecord.h"
#include <array>

class Line;
class Particles;

class Explode : public AnimatedSprite, public Saveable {
    NODE(Explode, AnimatedSprite)
public:
    static constexpr std::string_view SCENE = "content/tarrow/tarrow2/Explode";
    static constexpr int RAY_COUNT = 3;

    std::string playerId;     // who made it implode
    int64_t pinball_UID = -1; // by which all peers draw the same angle
    double time = 0;          // seconds since it began
    Vec2 start;               // around which it shakes

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    struct Beam {
        Line* line = nullptr;
        double angle = 0;
        SteadyDamage damage;
    };
    void implode();
    void burn(double dt);

    std::array<Beam, RAY_COUNT> rays;
    double reach = 0;
    Particles *dust = nullptr, *rayParticles = nullptr;
};
