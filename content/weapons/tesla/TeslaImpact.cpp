/*
 * Shows a short burst of sparks, static and a radius mark, then frees itself after two seconds.
 * setPower stores the sizes that onReady builds its tweens from, so a later call would leave those
 * tweens at the old scale. From then on frame shrinks and flickers the radius mark while the
 * tweens fade it out.
 */
#include "content/weapons/tesla/TeslaImpact.h"
#include "content/weapons/tesla/TeslaReticlePolarFx.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(TeslaImpact, c) {}

namespace {
struct Strength {
    int sparks;
    double sparksScale, circle, stillScale;
    int still;
};
constexpr Strength LEVELS[] = {{120, 0.85, 0.6, 0.75, 7},
                               {150, 1, 0.8, 1, 11},
                               {210, 1.1, 1, 1.15, 15},
                               {260, 1.15, 1.15, 1.3, 20},
                               {310, 1.2, 1.3, 1.45, 26}};
constexpr double STATIC_SECONDS = 1, LIFETIME_SECONDS = 2;
} // namespace

Sprite* TeslaImpact::indicator() const { return descendant<Sprite>("RadiusIndicator"); }

void TeslaImpact::setPower(int power, double radius) {
    // A power outside 0 to 4 takes the nearest row, so 7 gives the 310 sparks of the last one.
    const Strength& level = LEVELS[clamp(power, 0, 4)];
    auto sparks = child<Particles>("Sparks");
    sparks->amount = level.sparks;
    sparks->setScale(Vec2::ONE * level.sparksScale);
    for (auto name : {"Static", "Static2"}) descendant<Particles>(name)->amount = level.still;
    // A radius of 50 gives the indicator a scale of 1.
    circleScale = level.circle, staticScale = level.stillScale, indicatorScale = radius * 0.02;
}

void TeslaImpact::onReady() {
    Style->init(this);
    child<Particles>("Sparks")->restart();
    auto circle = child<Sprite>("TeslaImpactCircle");
    auto forks = descendant<ReticlePolarForks>("ImpactForks");
    tween()
        .fromTo(circle, "scale", Vec2::ONE * 0.02, Vec2::ONE * circleScale, 0.16)
        .ease(Easing::Quint, Way::Out);
    tween().to(circle, "opacity", 0, 0.16).ease(Easing::Quint, Way::Out);
    tween().to(forks, "opacity", 0, 0.7);
    tween().fromTo(forks, "size", 0.5, 1, 0.9);
    indicator()->setTint({2, 2, 2});
    tween().to(indicator(), "tint", Colour::CLEAR, 0.7).delay(0.15);
    for (auto name : {"Static", "Static2"})
        tween()
            .fromTo(descendant(name), "scale", Vec2::ONE * (1.4 * staticScale),
                    Vec2::ONE * (0.3 * staticScale), 1.2)
            .delay(0.3);
    // Emission ends one second before the removal, which leaves the static already in the air time
    // to fade.
    after(STATIC_SECONDS, [this] {
        for (auto name : {"Static", "Static2"}) descendant<Particles>(name)->setEmitting(false);
    });
    after(LIFETIME_SECONDS, [this] { free(); });
}

void TeslaImpact::frame(double dt) {
    Random& dice = Program::current->random;
    indicatorScale = clamp(indicatorScale - 0.2 * dt, 0.1, 5);
    indicator()->setScale(Vec2::ONE * (indicatorScale * dice.real(0.8, 1.15)));
    // The flicker goes into the self tint because the tween in onReady is busy with the tint.
    indicator()->setSelfTint(Colour::WHITE.withAlpha(dice.real(0.8, 1)));
}
