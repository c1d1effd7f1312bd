// What one sees where blades, hooks and carriers meet the rock. Each of these ends by itself.
#pragma once
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"

// Smoke and crumbs out of the wall, with sparks and chips of it.
class KunaiImpactBurst : public Node2D {
    NODE(KunaiImpactBurst, Node2D)
public:
    // Beside `thrower`; without dirt where that is no rock.
    static void strike(Node2D& thrower, Vec2 place, Vec2 normal, bool hasDirt = true);
    void setup(Vec2 normal);
    void onReady() override;

private:
    Particles *smoke = nullptr, *debris = nullptr;
};

// A ring that runs through the rock.
class KunaiSonar : public Sprite {
    NODE(KunaiSonar, Sprite)
public:
    int range = 2; // cells
    void onReady() override;
};

// Sparks along the wall.
class KunaiBounce : public Particles {
    NODE(KunaiBounce, Particles)
public:
    void onReady() override;
};
