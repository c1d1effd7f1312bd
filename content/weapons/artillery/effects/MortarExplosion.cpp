/*
 * Sets up an explosion once, when it is ready, and leaves its end to the SelfDestruction timer.
 * light() applies the row of the table that belongs to the size, and spread() then starts the
 * particles and sizes the ring. The order matters: the amounts must be set before the particles
 * restart, and spread() has to measure the scale that light() has changed.
 */
#include "content/weapons/artillery/effects/MortarExplosion.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(MortarExplosion, c) {}

namespace {
// Marks an amount that light() leaves as the scene has set it.
constexpr int FROM_SCENE = -1;
struct Model {
    int particles, sparks, extra;
    double shake;
    std::vector<const char*> fires;
    bool bigParticles;
    double scale = 1;
};
const Model MODELS[] = {
    {30, 25, 40, 60, {"ExplosionSmall"}, false},
    {45, 40, 60, 100, {"ExplosionBig"}, true},
    {FROM_SCENE, 70, FROM_SCENE, 150, {"ExplosionBig", "ExplosionSmallL", "ExplosionSmallR"}, true},
    {FROM_SCENE, 90, FROM_SCENE, 150, {"ExplosionBig", "ExplosionSmallL", "ExplosionSmallR"}, true},
    {FROM_SCENE, 90, FROM_SCENE, 150, {"ExplosionBig", "ExplosionSmallL", "ExplosionSmallR"}, true, 1.3},
};
constexpr double SCALER_RADIUS = 10; // radius of the ring in pixels at scale 1
} // namespace

void MortarExplosion::onReady() {
    Style->init(this);
    child<Timer>("SelfDestruction")->timeout.connect(this, &MortarExplosion::free);
    // A size outside the table goes without fires and shaking, but still gets its ring and
    // particles.
    if (size >= 0 && size < int(std::size(MODELS))) light();
    spread();
}

void MortarExplosion::light() {
    const Model& model = MODELS[size];
    auto sparks = child<Particles>("Sparks");
    if (model.particles != FROM_SCENE) child<Particles>("Particles")->amount = model.particles;
    if (model.extra != FROM_SCENE) child<Particles>("ParticlesExtra")->amount = model.extra;
    sparks->amount = model.sparks * (splashMode ? 4 : 1);
    InputSystem->teamShake(teamId, model.shake, 3);
    for (auto name : model.fires) {
        auto fire = child<AnimatedSprite>(name);
        fire->show();
        fire->restart();
        fire->finished.connect(fire, [fire] { fire->hide(); });
    }
    if (model.bigParticles) child<Particles>("ParticlesBig")->restart();
    setScale(scale() * model.scale);
}

void MortarExplosion::spread() {
    for (auto name : {"Particles", "ParticlesExtra", "Sparks"}) child<Particles>(name)->restart();

    auto scaler = child<Node2D>("RadiusScaler");
    double worldScale = globalScale().x;
    // Dividing by the world scale keeps the ring at the damage radius however large the node is.
    // With radius 30 and a world scale of 1.3, the scaler gets 30 / 10 / 1.3 = 2.31, which appears
    // as 3, or 30 pixels.
    scaler->setScale(Vec2::ONE * (radius / SCALER_RADIUS / (worldScale != 0 ? worldScale : 1)));
    auto ring = scaler->child<Node2D>("Shockwave"), circle = scaler->child<Node2D>("Circle");
    ring->setRotation(Program::current->random.real(0, TAU));
    after(0.03, [ring] { ring->show(); });
    after(0.05, [circle] { circle->setTint(Colour::WHITE); });
    after(0.08, [circle] { circle->hide(); });
    Vec2 full = ring->scale();
    tween()
        .fromTo(ring, "scale", full * 0.1, full, 0.35)
        .ease(Easing::Quad, Way::Out)
        .withIt()
        .fromTo(ring, "multiplier", 1.0, 0.0, 0.35)
        .ease(Easing::Quad, Way::Out);
}
