// The implosion of a sphere: a dark point that sucks in dust, and then three turning rays that destroy the
// rock around it. Only the host's copy does damage.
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

    std::string playerId;    // the player who made the sphere implode
    int64_t pinballUID = -1; // UID of the sphere; the rays' first angle depends on it
    double time = 0;         // seconds since it began
    Vec2 start;              // the position around which it shakes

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
