/*
 * Shows an explosion at once, then damages the foes in its area two steps later and frees itself.
 */
#include "content/weapons/artillery/BulletImpactExplosive.h"
#include "content/kolv/Foes.h"
#include "content/weapons/Battlefield.h"
#include "engine/scene/Scene.h"

REGISTER(BulletImpactExplosive, c) {}

namespace {
constexpr double STUN_PER_DAMAGE = 0.5;
}

Task BulletImpactExplosive::burst() {
    auto fire = makeScene<Node2D>("content/weapons/artillery/effects/BulletImpactExplosionVfx");
    // The place is read as soon as the node is ready, so position and rotation have to be set
    // before it is added.
    fire->setPosition(globalPosition());
    fire->setRotation(rotation());
    Battlefield::addEffect(fire);
    co_await nextSteps(2); // the area finds monsters only after the first step
    for (Area* area : areas())
        if (auto monster = foeOf(teamId, area))
            hitMonster(monster, "artillerymachinegun1", damage, damage * STUN_PER_DAMAGE);
    free();
}
