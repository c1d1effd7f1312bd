// A ring that spreads over the land and hits each monster once. Every peer shows it; only the host stuns.
//   auto wave = makeScene<Shockwave>("content/gadgets/shockwave/Shockwave");
//   wave->teamId = teamId;
//   wave->setup(0, 600, true, 0, 2, 0.5, 100); // stuns for 0.5 s, up to a radius of 100 pixels
#pragma once
#include "content/kolv/Foes.h"
#include "engine/scene/Node2D.h"

class Area;
class Particles;
class Sprite;

class Shockwave : public Node2D {
    NODE(Shockwave, Node2D)
public:
    // Emitted with the monster, the damage source, the damage, the stun, and whether the stun begins at once.
    Signal<Hittable*, std::string, double, double, bool> hitMonster;
    std::string teamId;  // dust is raised around this team's Kolv
    double progress = 0; // radius in pixels
    void setup(int tier, double speed, bool affectEnemies, double hitDamage = 0, double hitStunStrength = 0,
               double hitStunDuration = 0, double maxSize = 800);

    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void spread();
    void raiseDust();
    void strike();

    int tier = 0;
    double speed = 700, hitDamage = 0, hitStunStrength = 0, hitStunDuration = 0, maxSize = 800;
    bool affectEnemies = true;
    std::vector<uint64_t> handledMonsters;

    Sprite* vis = nullptr;
    Area *outer = nullptr, *inner = nullptr;
    Particles *dustLeft = nullptr, *dustRight = nullptr;
};
