/*
 * Flies from goal to goal and shoots on the way between them. While it moves, subProcess advances
 * the flight and lets bank tilt the sprite along each step. From its arrival on, the ends of
 * animations lead it further: "idle" and the shooting ones call shoot, and "shrink" calls moveOn,
 * which ends the visit.
 */
#include "content/monster/stingray/Stingray.h"
#include "content/monster/MonsterKind.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(Stingray, c) { MonsterKind::add<Stingray>(2, "stingray", {"idle", 37, 26}); }

const Flyer::Manner Stingray::OWN{"stingray", "_low", 4, 0.5, 50, Easing::Sine, false};

Bytes Stingray::getSpawnData(const std::string& variant, const std::string& teamId) {
    return startVisits(OWN, variant, variant, teamId); // its first goal is on the side from which it comes
}

void Stingray::subProcess(double dt) {
    constexpr double BRAKING_DISTANCE = 10; // from its goal; there it opens its sail
    if (phase != MOVE) return;
    Vec2 before = position();
    bool isThere = flyOn(dt);
    bank(position() - before);
    if (flight.progress() >= flight.course.length() - BRAKING_DISTANCE) animation("grow");
    if (!isThere) return;
    arrive();
    sprite->setRotation(0);
}
void Stingray::bank(Vec2 way) {
    // The wings beat 20% faster for each pixel that it moves in a step.
    constexpr double WING_SPEED_PER_PIXEL = 0.2;
    // A step of no length has no direction, so the last tilt stays.
    if (way == Vec2()) return;
    bool isLeft = way.x < 0;
    setFlip(isLeft);
    // A flipped sprite already faces left, so the way is reversed first: flying straight left
    // gives an angle of 0, not half a turn.
    sprite->setRotation((isLeft ? -way : way).angle());
    sprite->setSpeed(pace() * (1 + WING_SPEED_PER_PIXEL * way.length()));
}

void Stingray::frameShown(int frame) {
    if (frame == 3 && sprite->animation().starts_with("shoot")) fire();
}
void Stingray::animationEnded() {
    auto name = sprite->animation();
    if (leaving) return;
    // "grow" starts shortly before arrival, so its end counts only in the GROW phase.
    if (name == "grow" && phase == GROW)
        animation("idle");
    else if (name == "idle" || name.starts_with("shoot"))
        shoot();
    else if (name == "shrink")
        moveOn();
}

void Stingray::resumeAfterStagger() { phase == MOVE ? animation("fly") : shrink(); }
void Stingray::startLeaving() {
    Super::startLeaving();
    sprite->setRotation(0);
    animation("idle");
}
