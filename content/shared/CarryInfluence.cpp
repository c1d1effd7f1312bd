/*
 * Makes the parent body weightless through a physics override and decides in each physics step
 * whether the pull goes on. `age` wears down `strength`, and the next step then dissolves a spent
 * pull. A bundle adds its own override on top, which has to be taken off before the pull itself
 * ends.
 */
#include "content/shared/CarryInfluence.h"
#include "content/drop/Drop.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "systems/Utils.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(CarryInfluence, c) {}

namespace {
constexpr double DROP_STRENGTH_LOSS = 0.2; // of a drop that a Tarrow pulls, each second; other bodies lose 1
// A pull's particles end once its strength falls below this value divided by `totalDuration`.
constexpr double PARTICLES_UNTIL_STRENGTH = 3;

bool pulls(const Object* carrier) {
    auto tarrow = as<const Tarrow>(carrier);
    return tarrow && tarrow->pullsLoads;
}
} // namespace

Carryable* CarryInfluence::getCarryable() const { return as<Carryable>(parent()); }

void CarryInfluence::onReady() {
    getCarryable()->addPhysicsOverride(
        {.creator = this, .linearDamp = 0, .angularDamp = 0, .gravityScale = 0, .friction = 0});
    if (Options->reducedParticles) return;
    particles = makeScene<Particles>("content/shared/CarryInfluenceParticles");
    if (!particles) return;
    add(particles);
    Style->init(particles);
}

void CarryInfluence::physicsStep(double) {
    Carryable& body = *getCarryable();
    if (body.isAutoTransported && !beingPulled && !(bundle && bundle->startedInCenter())) return dissolve();
    // Returns before the strength test: with strength 0, an independent body would otherwise lose
    // its pull in this same step.
    if (body.independent || body.isCarriedBy(as<Carrier>(carrier))) {
        exitBundle();
        strength = 0; // this pull is removed once the body is let go
        return;
    }
    if (strength <= 0 || body.deactivated) return dissolve();
    if (particles) showStrength();
}

void CarryInfluence::showStrength() {
    particles->setGlobalRotation(0);
    double share = clamp(strength, 0, 1);
    // With `totalDuration` 5 the limit is 3 / 5 = 0.6: strength 0.5 stops new particles and gives
    // opacity 1 - 0.5 * 0.5 = 0.75.
    bool fades = strength < PARTICLES_UNTIL_STRENGTH / totalDuration;
    particles->setEmitting(!fades);
    particles->setOpacity(fades ? 1 - (1 - share) * (1 - share) : share);
}

// A pulling Tarrow counts before a bundle. Under it, strength 1 lasts a drop 5 seconds, other
// bodies 1 second.
void CarryInfluence::age(double dt) {
    if (!carrier)
        dissolve();
    else if (pulls(carrier))
        strength -= as<Drop>(getCarryable()) ? dt * DROP_STRENGTH_LOSS : dt;
    else if (bundle)
        beingPulled = false, strength -= dt;
}

// ---- bundles ----

void CarryInfluence::applyBundle(InfluenceBundle* to) {
    bundle = to;
    getCarryable()->addPhysicsOverride(
        {.creator = as<Object>(to), .linearDamp = 4, .angularDamp = 1, .gravityScale = 0});
    // At least 1, which keeps the particle limit at 3 or below.
    totalDuration = std::max(1.0, strength);
}

void CarryInfluence::exitBundle() {
    // A bundle that was destroyed passes this test too, so its override is still removed and the
    // body woken.
    if (!bundle && !bundle.gone()) return;
    // Cleared first, so a nested call from `removeCarryInfluence` would return at once.
    auto left = std::exchange(bundle, {});
    getCarryable()->removePhysicsOverride(as<Object>(left));
    Drop::wakeUp(getCarryable());
    if (left) left->removeCarryInfluence(this);
}

void CarryInfluence::dissolve() {
    exitBundle();
    Carryable* body = getCarryable();
    if (!body) return;
    // The bundle is left even if a pulling Tarrow still holds the body and the pull stays.
    if (std::ranges::any_of(body->carriedBy, [](auto& each) { return pulls(as<Object>(each)); })) return;
    body->carryInfluence = nullptr;
    body->removePhysicsOverride(this);
    // From here `getCarryable` no longer finds the body, hence the local pointer.
    detach();
    Drop::wakeUp(body, true);
    free();
}
