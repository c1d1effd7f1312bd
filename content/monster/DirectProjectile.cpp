/*
 * Flies a shot straight to a fixed target and frees it there unless `askKolv` returns true. A
 * reflected shot uses the same steps, as `turnBack` only sets a new target beyond its origin.
 * Damage to monsters is dealt on the host alone.
 */
#include "content/monster/DirectProjectile.h"
#include "content/monster/Monster.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/network/Network.h"

REGISTER(DirectProjectile, c) {
    c.field("add_to_projectile_group", &DirectProjectile::addToProjectileGroup)
        .field("turns", &DirectProjectile::turns)
        .field("animationSuffix", &DirectProjectile::animationSuffix);
}

namespace {
constexpr double HIT_DISTANCE = 2;
}

Vec2 DirectProjectile::meetingPoint(const Hittable& monster, Vec2 from, double speed) {
    auto known = as<const Monster>(&monster);
    if (!known) return monster.getCenter();
    Vec2 aim = known->getHitboxCenter();
    // A monster 100 pixels away that moves at 10, with a shot at speed 50, is aimed at 20 pixels
    // ahead. `speed` must not be 0.
    return known->autoAimShouldLeadShot ? aim + known->linearVelocity * (from.distanceTo(aim) / speed) : aim;
}

void DirectProjectile::onReady() {
    flying = true;
    sprite->play(animationNamed(sprite->hasAnimation(animationNamed("start")) ? "start" : "flying"));
    if (addToProjectileGroup) join(teamId + "-projectile");
    MonsterProjectile::onReady();
}

void DirectProjectile::physicsStep(double dt) {
    if (!flying) return;
    Vec2 way = target - position();
    if (turns)
        setRotation(way.angle() + PI * rotationOffset);
    else
        sprite->flipX = way.x < 0;
    setPosition(position().moveToward(target, dt * speed));
    // `way` was measured before the move, so a shot that lands on its target in this step ends in
    // the next.
    if (way.length() >= HIT_DISTANCE || askKolv()) return;
    flying = false; // ends a reflected shot that has hit no monster on its way back
    free();
}

void DirectProjectile::hurt(Hittable& monster) {
    if (Network->isServer()) MonsterProjectile::hurt(monster);
}
void DirectProjectile::animationEnded() {
    if (sprite->animation() == animationNamed("start")) return sprite->play(animationNamed("flying"));
    MonsterProjectile::animationEnded();
}
