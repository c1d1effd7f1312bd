// Effects for blades, hooks and carriers that hit rock. Each of them ends by itself.
#pragma once
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"

// Smoke, crumbs, sparks and chips that fly out of the wall.
class KunaiImpactBurst : public Node2D {
    NODE(KunaiImpactBurst, Node2D)
public:
    // Shows the effect at `place`, as a sibling of `thrower`. `hasDirt` is false if the surface isn't rock.
    static void strike(Node2D& thrower, Vec2 place, Vec2 normal, bool hasDirt = true);
    void setup(Vec2 normal);
    void onReady() override;

private:
    Particles *smoke = nullptr, *debris = nullptr;
};

// A sonar ring that runs through the rock.
class KunaiSonar : public Sprite {
    NODE(KunaiSonar, Sprite)
public:
    int range = 2; // cells
    void onReady() override;
};

// Sparks along the wall where a blade bounces off.
class KunaiBounce : public Particles {
    NODE(KunaiBounce, Particles)
public:
    void onReady() override;
};
