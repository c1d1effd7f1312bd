/*
 * Draws a hook that follows places given from outside until it is told to return. Until then, hold
 * sets its place, lays the chain and plays the impact; after requestDetach, hold does nothing, and
 * physicsStep reels the chain in and frees the node. onReady must come first, as rope and sparks
 * are used without a test.
 */
#include "content/tarrow/tarrow3/HookKunai.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/tarrow3/ChainRope.h"
#include "content/tarrow/tarrow3/KunaiEffects.h"
#include "engine/physics/Physics.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(HookKunai, c) {}

namespace {
constexpr double CHAIN_VISUAL_RETURN_SPEED = 520;         // pixels a second
constexpr double CHAIN_VISUAL_RETURN_REMOVE_DISTANCE = 6; // pixels
constexpr double PAINTED_ANGLE = PI / 2;                  // added to each direction, as the picture points up
} // namespace

void HookKunai::onReady() {
    rope = child<ChainRope>("Rope");
    sparks = child<Particles>("Sparks");
    Style->init(this);
}

void HookKunai::hold(Vec2 place, bool hits, double slack, double dt) {
    if (!owner || isReturning) return;
    Vec2 from = owner->globalPosition();
    // The direction freezes at the hit; with place equal to from there would be none.
    if (!hasHit && place != from) setGlobalRotation((place - from).angle() + PAINTED_ANGLE);
    if (!hits) child<Sound>("RopeWhirr")->startIfNotPlaying();
    sparks->setEmitting(!hits);
    // Runs only in the step in which hits turns true. The chain must have been laid before, so a
    // hook that already sticks at its first hold makes no impact.
    if (hits && !hasHit && !rope->points.empty()) {
        constexpr double PROBE_DEPTH = 8;
        Vec2 ahead = Vec2::fromAngle(globalRotation() - PAINTED_ANGLE);
        // Starts 2 pixels before the place, so the ray can meet the wall's surface from outside.
        // Without a hit, the burst points straight back.
        Hit wall = physics().cast(
            {.from = place - ahead * 2, .to = place + ahead * PROBE_DEPTH, .mask = layerBit(1)});
        setGlobalPosition(place);
        KunaiImpactBurst::strike(*this, place, wall ? wall.normal : -ahead, as<Tile>(wall.object));
        child<Sound>("RopeWhirr")->stopIfPlaying();
        child<Sound>("RopeFasten")->startSound();
    }
    hasHit = hits;
    setGlobalPosition(place);
    rope->lay(from, place, from.distanceTo(place) + slack, dt);
}

void HookKunai::requestDetach() {
    if (std::exchange(isReturning, true)) return;
    sparks->setEmitting(false);
    child<Sound>("RopeWhirr")->stopIfPlaying();
    child<Sound>("RopeRelease")->startSound();
}

void HookKunai::physicsStep(double dt) {
    if (!owner) return free();
    if (!isReturning) return;
    if (!rope->points.empty()) rope->points[0] = owner->globalPosition();
    if (rope->pull(CHAIN_VISUAL_RETURN_SPEED * dt) < CHAIN_VISUAL_RETURN_REMOVE_DISTANCE) return free();
    setGlobalPosition(rope->tip());
    setGlobalRotation(rope->tipAngle() + PAINTED_ANGLE);
}

// Begins the chain where the jumper is drawn, which is between its positions in two physics steps.
void HookKunai::frame(double) {
    // Only the drawn start changes; the next lay or returning step sets it again from the owner's
    // position.
    if (owner && !rope->points.empty())
        rope->points[0] = owner->shownGlobalTransform(Program::current->shareOfStep()).position;
}
