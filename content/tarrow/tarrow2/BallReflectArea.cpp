/*
 * Reflects spheres on entry while a lifetime runs down in the physics steps. At zero, end() stops
 * all reflection, and the disc shrinks and frees itself after its last sound. It needs its Tarrow
 * throughout and is freed without one. Loading restores the link in both directions.
 */
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(BallReflectArea, c) {}

void BallReflectArea::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    bodyEntered.connect(this, &BallReflectArea::onBodyEntered);
}
void BallReflectArea::onReady() {
    Style->init(this);
    child<Sound>("Ambience")->startSound();
}

void BallReflectArea::physicsStep(double dt) {
    if (!tarrow) return free();
    if (done) return;
    sprite->setRotation(Program::current->random.real(0, TAU));
    lifetime -= dt;
    if (lifetime <= 0) end();
}

// Reflects each sphere that flies into the disc. Spheres that were shot inside it may first fly out.
void BallReflectArea::onBodyEntered(Body* body) {
    constexpr double JUST_SHOT_SECONDS = 0.05; // a younger sphere was shot inside the disc
    auto sphere = as<Pinball>(body);
    if (done || !tarrow || !sphere || !sphere->isSimulatedHere() || sphere->timeAlive < JUST_SHOT_SECONDS)
        return;
    // Positive means that the sphere flies towards the centre. At (-10, 0) from it, a velocity of
    // (5, 0) gives 50 and is reflected; (-5, 0) gives -50 and passes.
    if (sphere->velocity().dot(globalPosition() - sphere->globalPosition()) > 0) sphere->reflect(*tarrow);
}

void BallReflectArea::playReflectionAnimation() {
    if (done) return;
    constexpr double PULSE_STEP_SECONDS = 0.06;
    tween()
        .to(sprite, "scale", Vec2(0.6, 0.6), PULSE_STEP_SECONDS)
        .ease(Easing::Quad, Way::Out)
        .to(sprite, "scale", Vec2(1.25, 1.25), PULSE_STEP_SECONDS)
        .ease(Easing::Quad, Way::In)
        .to(sprite, "scale", Vec2::ONE, PULSE_STEP_SECONDS)
        .ease(Easing::Quad, Way::In);
}

void BallReflectArea::end() {
    // Set first, so that physicsStep can't end the disc twice and no new pulse disturbs the
    // shrinking below.
    done = true;
    quit("saveable");
    setDetects(false);
    child<Sound>("Ambience")->stop();
    auto last = child<Sound>("ReflectionOff");
    // Freeing the disc earlier would cut off the sound, which is its child.
    last->soundDurationElapsed.connect(this, &BallReflectArea::free).once();
    last->startSound();
    tween().to(sprite, "scale", Vec2::ZERO, 0.2).ease(Easing::Quad, Way::In);
}

void BallReflectArea::keep(SaveRecord& save) {
    std::string playerId = tarrow ? tarrow->playerId : "";
    // The same call writes or reads. When reading, playerId and lifetime come from the record, so
    // the Tarrow must already exist by then, or the disc is freed.
    save.as("generic", 100)("playerId", playerId)("lifetime", lifetime);
    if (!save.isReading()) return;
    tarrow = as<Tarrow2>(Tarrows->getTarrow(playerId));
    if (!tarrow) return free();
    tarrow->ballReflectArea = this;
}
