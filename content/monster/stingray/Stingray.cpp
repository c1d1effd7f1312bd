#include "content/monster/stingray/Stingray.h"
#include "content/monster/MonsterKind.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(Stingray, c) { MonsterKind::add<Stingray>(2, "stingray", {"idle", 37, 26}); }

const Flyer::Manner Stingray::OWN{"stingray", "_low", 4, 0.5, 50, Easing::Sine, false};

Bytes Stingray::get_spawn_data(const std::string& variant, const std::string& teamId) {
    return startVisits(OWN, variant, variant, teamId); // it crosses later
}

void Stingray::subProcess(double dt) {
    constexpr double BRAKES_AT = 10; // pixels before it is there
    if (phase != MOVE) return;
    Vec2 before = position();
    bool isThere = flyOn(dt);
    bank(position() - before);
    if (flight.progress() >= flight.course.length() - BRAKES_AT) animation("grow");
    if (!isThere) return;
    arrive();
    sprite->setRotation(0);
}
void Stingray::bank(Vec2 way) {
    constexpr double HASTE = 0.2; // of its wings, for each pixel of a step
    if (way == Vec2()) return;
    bool isLeft = way.x < 0;
    setFlip(isLeft);
    sprite->setRotation((isLeft ? -way : way).angle());
    sprite->setSpeed(pace() * (1 + HASTE * way.length()));
}

void Stingray::frameShown(int frame) {
    if (frame == 3 && sprite->animation().starts_with("shoot")) fire();
}
void Stingray::animationEnded() {
    auto name = sprite->animation();
    if (leaving) return;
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
