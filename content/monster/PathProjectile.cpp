/*
 * Moves a shot by tweening one number, the distance along a curve, from which each physics step
 * derives position and rotation. start() and turnBack() both go through travel() and differ in
 * what runs at the end: arrive() or deactivate(). Steps, arrival and absorption do nothing unless
 * flying is set, which travel() does.
 */
#include "content/monster/PathProjectile.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "systems/options/Options.h"

REGISTER(PathProjectile, c) { c.field("pathProgress", &PathProjectile::pathProgress); }

namespace {
constexpr double LOOK_AHEAD_DISTANCE = 5, WAY_BACK_LENGTH = 1000;
}

void PathProjectile::onReady() {
    if (auto trail = child<Particles>(); trail && Options->reducedParticles) trail->free();
    sprite->play("flying");
    join(teamId + "-projectile");
    MonsterProjectile::onReady();
}

void PathProjectile::start(Curve way, Easing transition, Way easing) {
    travel(std::move(way), transition, easing, &PathProjectile::arrive);
}
void PathProjectile::travel(Curve way, Easing transition, Way easing, void (PathProjectile::*end)()) {
    path = std::move(way);
    setPosition(path.at(pathProgress));
    // Two tweens would both write pathProgress, and the old one could still call its own end.
    if (tween) tween->kill();
    double length = path.length();
    // At a speed of 200, a curve of 600 pixels takes 3 seconds. A speed of zero or less gives a
    // duration of 0.
    tween = &Node::tween()
                 .fromTo(this, "pathProgress", 0.0, length, speed > 0 ? length / speed : 0)
                 .ease(transition, easing)
                 .call([this, end] { (this->*end)(); })
                 .onSteps();
    flying = true;
}

void PathProjectile::physicsStep(double) {
    if (!flying) return;
    setPosition(path.at(pathProgress));
    direction = path.at(pathProgress + LOOK_AHEAD_DISTANCE) - position();
    if (direction != Vec2()) setRotation(direction.angle() + rotationOffset);
}

void PathProjectile::arrive() {
    if (!flying || askKolv()) return;
    flying = false;
    free();
}

void PathProjectile::kolvAbsorbsDamage() {
    if (!flying) return;
    play("ShieldedSound");
    deactivate();
}
void PathProjectile::turnBack() {
    // travel() places the shot at pathProgress, so this must be 0 before the new curve begins.
    // From (300, 200) with direction (1, 0), the way back ends at (-700, 200).
    pathProgress = 0;
    Curve back({{position()}, {position() - direction.normalized() * WAY_BACK_LENGTH}});
    travel(std::move(back), Easing::Linear, Way::InOut, &PathProjectile::deactivate);
}

void PathProjectile::deactivate() {
    // Otherwise the tween could still reach its end and call arrive().
    if (tween) tween->kill();
    MonsterProjectile::deactivate();
}
