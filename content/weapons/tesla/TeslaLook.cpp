// The part of the tesla that shows its charge and its strikes.
#include "content/weapons/Battlefield.h"
#include "content/weapons/tesla/Reticle.h"
#include "content/weapons/tesla/Tesla.h"
#include "content/weapons/tesla/TeslaImpact.h"
#include "content/weapons/tesla/TeslaPolarFx.h"
#include "content/weapons/tesla/arc/TeslaArc.h"
#include "content/weapons/tesla/ring/Kolv4_3DRing.h"
#include "content/weapons/tesla/ring/RingSounds.h"
#include "content/weapons/tesla/sounds/TeslaShotSound.h"
#include "engine/math/Easing.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"

namespace {
constexpr double SKY_Y = -480, ARC_SPREAD = 35, FULL_CHARGE_RING_SPEED = 8;
constexpr int COIL_FRAMES = 9; // from dark to fully lit
Random& dice() { return Program::current->random; }
} // namespace

// Shows sparks during the perfect moment, and plays a sound when it is over. A weapon without this upgrade
// plays that sound as soon as it is charged.
void Tesla::showPerfect() {
    // The two spans differ on purpose: accepted follows perfectFrom and perfectUntil and delays
    // the sound, while shown starts at maxCharge and drives what the player sees.
    bool accepted = perfectTimingEnabled() && shotCharge > perfectFrom() && shotCharge < perfectUntil(),
         shown = perfectTimingEnabled() && shotCharge > maxCharge && shotCharge < maxCharge + window;
    if (shown) descendant<Sound>("QuickReloadWindow")->startIfNotPlaying();
    reticle->setPerfect(perfectTimingEnabled(), shown);
    for (auto sparks : perfectSparks) sparks->setEmitting(shown);
    // The exchange stands last so that the flag is set only when the sound really plays. Moved
    // forward, it would be used up while the charge is still low.
    if (shotCharge >= maxCharge && !accepted && !std::exchange(reloadedSoundPlayed, true)) play("Reloaded");
}

void Tesla::aimArcs() {
    double share = clamp(shotCharge / maxCharge, 0, 1), charge = clampedShotCharge(),
           height = front->getRingHeight();
    ringSparks->setPosition({0, float(height)});
    for (auto rings : {back, front}) {
        // The idle speed is the lower bound, so the rings keep turning without charge. With an
        // idle speed of 1, half a charge gives 4 and an empty one gives 1.
        rings->targetSpeed = std::max(FULL_CHARGE_RING_SPEED * share, value(".tesla.ringidlespeed"));
        rings->power = share;
    }
    // The arcs scatter more as the charge grows: at 0.5 the target lies up to 17.5 to either side,
    // at 0 exactly in the middle.
    for (auto arc : coilArcs) arc->target = toGlobal({dice().real(-ARC_SPREAD, ARC_SPREAD) * charge, height});
    // Forces one arc from each cap at the start of firing instead of waiting for their random
    // interval. The flag is touched only while fireValue is above 0.
    if (fireValue > 0 && !std::exchange(shotFirstArc, true))
        for (auto arc : capArcs) arc->forceCreateArc();
    arcAim->setVisible(reticle->isActive() && fireValue > 0);
    arcAim->setGlobalPosition(crystalCenter->globalPosition());
    arcAim->target = reticle->getShotPosition();
    arcAim->showEndFork = charge >= 1;
    ringSounds->shotCharge = charge;
    ringSounds->speed = front->speed;
}

void Tesla::showCharge(double dt) {
    double charge = clampedShotCharge();
    // Compares with the charge of the last call and stores the new one in the same step, so a
    // second call in one frame would see no growth. It uses the raw shotCharge, which can still
    // grow when the clamped charge no longer does.
    bool holds = fireValue > 0, grows = shotCharge > std::exchange(oldCharge, shotCharge);
    for (auto arc : coilArcs) arc->setVisible(holds);
    for (auto sparks : chargeSparks) {
        sparks->setEmitting(holds);
        sparks->share = charge;
    }
    for (auto arc : capArcs) {
        // The pause between arcs shrinks with the charge, from 1.9 when empty through 1.0 at half
        // to 0.1 when full.
        arc->randomInterval = lerp(1.9, 0.1, charge);
        // The arc runs up along its half of the cap.
        arc->target = toGlobal(arc->position() + Vec2(-14 * sign(arc->position().x), -24));
    }

    // The pulse speeds up with the charge, to four rounds a second at 1, and stands still at 0.
    chargePulse = wrap(chargePulse + 4 * charge * dt, 0.0, 1.0);
    // The sine is moved into the range 0.7 to 1.7, so the coils get both darker and brighter than
    // their plain colour but never black.
    double pulse = (std::sin(ease(chargePulse, 5) * TAU) + 2) * 0.5 + 0.2;
    for (auto coil : coils) {
        // Adding 0.5 rounds to the nearest frame: a charge of 0.5 gives 4, and 1 gives 8, the last
        // of the nine.
        coil->setFrame(int(charge * (COIL_FRAMES - 1) + 0.5));
        coil->setSelfTint({pulse, pulse, pulse, charge});
    }
    crystalLight->setOpacity(lerp(0.12, 1.0, charge));
    crystalField->setPower(ease(charge, 3.6) * 0.8);
    for (auto sparks : {crystalSparks, ringSparks}) sparks->setEmitting(charge > 0.99);

    // The glow follows a growing charge quickly and dies down more slowly, at a rate of 4 instead
    // of 12, as soon as the charge stands still or falls.
    chargeBuffer = grows ? lerp(chargeBuffer, ease(charge, 20.2), atRate(12, dt))
                         : lerp(chargeBuffer, 0.0, atRate(4, dt));
    double bright = 1 + ease(chargeBuffer, 2);
    crystalSprites->setTint({bright, bright, bright});
    stationLight->setOpacity(chargeBuffer);
    shiver = wrap(shiver + 20 * dt, 0.0, TAU);
    // Angle and sine together trace a small figure with four loops, at most 1.3 from the middle.
    // Both repeat after a full turn, so wrapping shiver at TAU causes no jump.
    crystalSprites->setPosition(Vec2::fromAngle(shiver) *
                                (std::sin(2 * shiver) * 1.3 * ease(chargeBuffer, 4)));
}

void Tesla::showStrike(Shot kind, Vec2 place) {
    int power = int(value(".tesla.powervfx")), stage = int(value(".tesla.perfecttimingstage"));
    auto sound = makeScene<TeslaShotSound>("content/weapons/tesla/sounds/TeslaShotSound");
    Battlefield::add(sound);
    sound->play(power, place, kind == Shot::Quick);
    // The stage is part of the sound's name, as in QuickReloadSuccess2. Other stages than 1 to 3
    // stay silent.
    if (kind == Shot::Perfect && stage >= 1 && stage <= 3) play("QuickReloadSuccess" + std::to_string(stage));

    auto impact = makeScene<TeslaImpact>("content/weapons/tesla/TeslaImpact");
    // This has to come before addEffect, since the impact reads its sizes when it becomes ready.
    impact->setPower(power, value(".tesla.radius"));
    impact->setPosition(place);
    Battlefield::addEffect(impact);
    flashTo(place, kind == Shot::Perfect);
    reticle->shoot();
}

// Shows lightning from the crystal, and for a perfect shot also from the sky.
void Tesla::flashTo(Vec2 place, bool perfect) {
    // Stronger weapons flash longer: power 2 gives 1.35 seconds, and the bolt from the sky 0.6 of
    // that, 0.81.
    double power = value(".tesla.powervfx"), seconds = remap(power, 0, 4, 0.7, 2);
    // The targets come first because controlShootArc reads them to choose the side to which the
    // arc bends.
    shootAim->target = perfectHitArc->target = place;
    shootAim->forkSpawnArea = Vec2(4, 4) * seconds;
    shootAim->setGlobalPosition(crystalCenter->globalPosition());
    // The inner function copies the arc and its settings, as the tween goes on calling it long
    // after flashTo has returned.
    auto run = [&](TeslaArc* arc, double time, bool bends) {
        tween()
            .feed(1, 0, time, [=, this](double share) { controlShootArc(arc, share, power, bends); })
            .ease(Easing::Sine, Way::Out);
        // Applies the values for a full share at once, so that the forced arc doesn't start with
        // those left from the last shot.
        controlShootArc(arc, 1, power, bends);
        arc->forceCreateArc();
    };
    run(shootAim, seconds, true);
    if (!perfect) return;
    // Takes its x from the target, so that the bolt falls straight down, and its height from the
    // tesla.
    perfectHitArc->setGlobalPosition({place.x, toGlobal({0, SKY_Y}).y});
    run(perfectHitArc, 0.6 * seconds, false);
}

// Sets the look of an arc for a share that falls from 1 to 0. Early on it is dense, calm and
// straight; later it gets sparser and wilder, and ends in a wider spot.
void Tesla::controlShootArc(TeslaArc* arc, double share, double power, bool bends) {
    arc->setVisible(share >= 0.05);
    // The start jumps around on a circle about the crystal, with a radius of 8 at power 4.
    if (bends)
        arc->setGlobalPosition(crystalCenter->globalPosition() +
                               Vec2::fromAngle(dice().real(0, TAU)) * (2 * power));
    // The bend grows as the share falls, to 0.6 at a share of 0.25. Its sign depends on which side
    // of the tesla the target is.
    arc->baseCurvature = bends ? (1 - share) * 0.8 * sign(globalPosition().x - arc->target.x) : 0;
    arc->spawnInterval = lerp(0.2, 0.01, ease(share, 0.5));
    arc->arcWildness = 20 * (1 - share);
    arc->extraPower = 1 + ease(share, 1.2);
    arc->impactRadius = lerp(30.0, 4.0, ease(share, 0.3));
}
