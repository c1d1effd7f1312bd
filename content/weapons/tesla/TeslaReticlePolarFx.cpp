/*
 * Draws the aiming mark from values that its owner passes to show in each step, and the flickering
 * forks of an impact. show sets scale, power and the signs for timing and readiness, while
 * physicsStep fades and turns the quick shot ring by itself. The active flag from setActive links
 * the two: without it the ready sign stays hidden and the ring fades.
 */
#include "content/weapons/tesla/TeslaReticlePolarFx.h"
#include "engine/math/Easing.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"

REGISTER(TeslaReticlePolarFx, c) {}
// TeslaImpact tweens the size under this name.
REGISTER(ReticlePolarForks, c) { c.field("size", &ReticlePolarForks::size); }

namespace {
constexpr double RING_FROM_CHARGE = 0.9; // share of the charge from which on the ring is visible
constexpr double TURN_RATE = 18, FLICKER_SECONDS = 0.04;
constexpr double FADE_RATE = 20; // the ring of a quick shot fades within a fifth of a second
} // namespace

void TeslaReticlePolarFx::onBuilt() {
    particles = child<Particles>("Particles");
    perfectTiming = child<Sprite>("PerfectTiming"), perfectTimeRing = child<Sprite>("PerfectTimeRing");
    ready = child<Sprite>("Ready");
    quickShotRing = child<Sprite>("QuickShotRing"), quickShotRotator = child<Node2D>("QuickShotRotator");
    Super::onBuilt();
}

void TeslaReticlePolarFx::setActive(bool on) {
    active = on;
    particles->setEmitting(on);
    showQuickshot();
    // Hiding the ready sign here also lets show grow it anew when the mark is next active with a
    // full charge.
    if (!on) perfectTiming->hide(), perfectTimeRing->hide(), ready->hide();
}

void TeslaReticlePolarFx::enablePerfectTiming(bool enabled) { perfectEnabled = enabled; }

void TeslaReticlePolarFx::show(double charge, bool perfect, double flash, double power, double dt) {
    // The mark narrows from 1.8 to 1 as the charge fills, and a perfect moment widens it by a
    // quarter, to 1.25.
    double goal = lerp(1.8, 1.0, ease(charge, 1.4)) * (perfect ? 1.25 : 1);
    setScale(scale().lerp(Vec2::ONE * goal, atRate(30, dt)));
    bool full = active && charge >= 1;
    // The light dims by up to 0.3 shortly before the charge is full and then jumps back, which
    // marks the moment.
    setPower(std::max(0.0, power - (full ? 0 : 0.3 * ease(charge, 8))));

    perfectTiming->setVisible(flash > 0);
    perfectTiming->setScale(Vec2::ONE * lerp(0.05, 1.6, flash));
    // Maps the last tenth of the charge to 0 to 1, so a charge of 0.95 enters the curve as 0.5. At
    // both ends the ring is hidden.
    double closing = ease((charge - RING_FROM_CHARGE) / (1 - RING_FROM_CHARGE), 0.5);
    perfectTimeRing->setVisible(active && perfectEnabled && closing > 0 && closing < 1);
    perfectTimeRing->setOpacity(ease(closing, 2.3));
    perfectTimeRing->setScale(Vec2::ONE * lerp(1.5, 0.01, closing));

    // Goes on only when the state changes, otherwise the growth would start over in each step.
    if (full == ready->isVisible()) return;
    ready->setVisible(full);
    // An older tween would go on setting the scale of the same sprite.
    if (growth) growth->kill();
    if (full)
        growth = &tween().fromTo(ready, "scale", Vec2(), Vec2(2, 2), 0.2).ease(Easing::Elastic, Way::Out);
}

void TeslaReticlePolarFx::shoot() {
    setSelfTint(selfTint().withAlpha(0.2));
    tween().to(this, "selfTint:a", 1, 0.4).ease(Easing::Expo, Way::In).delay(0.1);
}

// ---- the ring that is visible while a quick shot is left ----

void TeslaReticlePolarFx::setRemainingQuickshots(int amount) {
    // Only a rise plays the animation: going from 1 to 2 does, from 2 to 1 doesn't.
    bool more = amount > std::exchange(remainingQuickshots, amount);
    showQuickshot();
    if (!more) return;
    // Starts unseen; physicsStep fades it in while the mark is active.
    quickShotRing->setOpacity(0);
    tween().fromTo(quickShotRing, "scale", Vec2(3, 3), Vec2(1.25, 1.25), 0.2).ease(Easing::Expo, Way::Out);
}
void TeslaReticlePolarFx::showQuickshot() {
    quickShotRing->setVisible(remainingQuickshots > 0);
    quickShotRotator->setVisible(active && remainingQuickshots > 0);
}
void TeslaReticlePolarFx::physicsStep(double dt) {
    quickShotRing->setOpacity(lerp(quickShotRing->opacity(), active ? 1.0 : 0.0, atRate(FADE_RATE, dt)));
    quickShotRotator->setRotation(wrapAngle(quickShotRotator->rotation() + TURN_RATE * dt));
}

void ReticlePolarForks::frame(double dt) {
    // sinceTurn starts at 1, so the first frame already picks a pose.
    if ((sinceTurn += dt) < FLICKER_SECONDS) return;
    sinceTurn = 0;
    Random& dice = Program::current->random;
    flipX = dice.chance(0.5), flipY = dice.chance(0.5);
    setRotation(dice.real());
    // Reads size again at each turn and varies it by a quarter: 0.4 gives 0.3 to 0.5.
    setScale(Vec2::ONE * (size * (1 + dice.real(-0.25, 0.25))));
}
