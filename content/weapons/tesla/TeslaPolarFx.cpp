/*
 * Draws a field of lightning by feeding time, power and size into its material. Time runs on in
 * frame, while the owner sets power and size as often as it likes. end shrinks and dims the field
 * before it is freed, so the owner must not free it itself.
 */
#include "content/weapons/tesla/TeslaPolarFx.h"
#include "engine/math/Easing.h"
#include "engine/render/Particles.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(TeslaPolarFx, c) { c.field("lingers", &TeslaPolarFx::lingers); }
REGISTER(TeslaOrbParticleEnd, c) {}

void TeslaPolarFx::onBuilt() {
    Style->init(this);
    ownMaterial();
}
// Adds the time and passes on the new sum in one go.
void TeslaPolarFx::frame(double dt) { ownMaterial().set("lived", lived += dt); }
void TeslaPolarFx::setPower(double p) { ownMaterial().set("extra_power", power = p); }

void TeslaPolarFx::setSize(double size) {
    setScale(Vec2::ONE * size);
    double step = clamp(ease(clamp(size, 1, 15) / 15, 0.3) * 15, 5, 15);
    // Small changes alter the scale but not the pattern. The first call always gets past this, as
    // applied starts at 0 and step is at least 5.
    if (std::fabs(step - applied) < 0.5) return;
    applied = step;
    // Runs from 0 to 1: a step of 10 gives 0.5, and so 9 repeats and a noise scale of 3.25.
    double large = (step - 5) / 10;
    Material& look = ownMaterial();
    look.set("effect_repeat", std::round(5 + 8 * large));
    look.set("noise_scale", 2 + 2.5 * large);
    look.set("pulse_intensity", 0.05 - 0.04 * large);
}

void TeslaPolarFx::end() {
    if (auto sparks = child<Particles>("Sparks")) sparks->restart();
    tween().to(this, "scale", Vec2::ONE * 0.01, 0.27).ease(Easing::Sine, Way::Out).withIt();
    tween().feed(power, 0.01, 0.27, [this](double p) { setPower(p); }).ease(Easing::Sine, Way::Out);
    // With less than 0.27 seconds in lingers, the field would vanish before it has shrunk.
    after(lingers, [this] { free(); });
}

void TeslaOrbParticleEnd::end() {
    auto particles = as<Particles>(parent());
    particles->setEmitting(false);
    // A particle emitted just now lives for one whole lifetime, hence the wait.
    particles->after(particles->lifetime, [particles] { particles->free(); });
}
