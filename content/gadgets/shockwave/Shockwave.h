// A ring that runs out over the land: each monster that its front passes is hit once. Every peer shows it; the host
// stuns.
//   auto wave = makeScene<Shockwave>("content/gadgets/shockwave/Shockwave");
//   wave->teamId = teamId;
//   wave->setup(0, 600, true, 0, 2, 0.5, 100);
#pragma once
#include "content/kolv/Foes.h"
#include "engine/scene/Node2D.h"

class Area;
class Particles;
class Sprite;

class Shockwave : public Node2D {
    NODE(Shockwave, Node2D)
public:
    Signal<Hittable*, std::string, double, double, bool> hit_monster; // the last: its stun comes at once
    std::string teamId;  // whose Kolv stands where the dust is raised
    double progress = 0; // its radius
    void setup(int tier, double speed, bool affect_enemies, double hit_damage = 0,
               double hit_stun_strength = 0, double hit_stun_duration = 0, double max_size = 800);

    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void spread();
    void raiseDust();
    void strike();

    int tier = 0;
    double speed = 700, hit_damage = 0, hit_stun_strength = 0, hit_stun_duration = 0, max_size = 800;
    bool affect_enemies = true;
    std::vector<uint64_t> handledMonsters;

    Sprite* vis = nullptr;
    Area *outer = nullptr, *inner = nullptr;
    Particles *dustLeft = nullptr, *dustRight = nullptr;
};
