/*
 * Each physics step drains the ball, sizes it by its remaining strength and damages the monsters
 * inside it, so calls to strengthen must come between steps to stop the steady loss.
 */
#include "content/weapons/tesla/BallLightning.h"
#include "content/kolv/Foes.h"
#include "engine/physics/Shape.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(BallLightning, c) {
    c.field("strength", &BallLightning::strength).field("baseDamage", &BallLightning::baseDamage);
}

void BallLightning::onReady() { Style->init(this); }

void BallLightning::physicsStep(double dt) {
    strength *= 1 - 0.05 * dt;
    if (!wasStrengthened) strength -= dt;
    // Hits can push strength below zero, so this must come before the square roots.
    if (strength <= 0) return free();
    // Area grows with strength: strength PI gives radius 20 and a ball scale of 2.
    double radius = std::sqrt(strength / PI) * 20, force = std::sqrt(strength) * baseDamage;
    child<Shape>()->setCircle(radius);
    child<Node2D>("Ball")->setScale(Vec2::ONE * (radius / 10));

    timeSinceLastHit += dt;
    for (Area* area : areas()) {
        auto monster = area->isIn("monster") ? as<Hittable>(area) : nullptr;
        if (!monster || !monster->canBeHit()) continue;
        monster->hit("teslaorbs", force * dt, 0.5 + 0.05 * force);
        if (!wasStrengthened) strength -= 2 * dt;
        timeSinceLastHit = 0;
    }
    auto sound = child<Sound>("Hitting");
    // The half second bridges short gaps between hits.
    timeSinceLastHit < 0.5 ? sound->startIfNotPlaying() : sound->stopIfPlaying();
    wasStrengthened = false;
}
