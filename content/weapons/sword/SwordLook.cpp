// The part of the sword that shows its state with pictures and sounds.
#include "content/monster/Monster.h"
#include "content/weapons/sword/SwordWeapon.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "systems/audio/Sound.h"

namespace {
constexpr double PARTICLES_FROM_SPEED = 0.5; // in shares of the rail a second
constexpr double AIM_LENGTH = 600, AIM_DEPTH_IN_TARGET = 5;
// Each blade has one row, in pixels relative to the blade. fillingY is the top edge of the full
// gauge and maxFilling its height; x is minus half the width, so the gauge is centred on the
// blade.
struct Gauge {
    double fillingY, maxFilling, x, width;
};
constexpr Gauge GAUGES[SwordWeapon::BLADES] = {{-20, 24, -1.5, 3}, {-28, 32, -1.5, 3}, {-33, 41, -2.5, 5},
                                               {-37, 41, -2.5, 5}, {-43, 47, -2.5, 5}, {-38, 42, -2.5, 5}};
} // namespace

// Shows the gauge. It fills while a throw is charged and while the blade returns, and empties during the
// cooldown.
void SwordWeapon::updateFilling() {
    const Gauge& gauge = GAUGES[model];
    double share = 0;
    if (javelinCharge > 0)
        share = javelinCharge / javelinMaxCharge;
    else if (retracting)
        share = 1 - bladeExtension / std::max(1.0, maxExtension);
    else if (!javelinShot && cooldown > 0)
        share = cooldown / std::max(0.1, maxCooldown);
    // The extra 1 makes the gauge look full shortly before the share reaches 1, and the clamp then
    // holds it at its height. For the first blade a share of 0.5 gives floor(12.5) = 12 of 24
    // rows, and 0.97 already gives all 24.
    double filled = std::floor(clamp((gauge.maxFilling + 1) * share, 0, gauge.maxFilling));
    filling->setVisible(filled > 0);
    filling->regionSize = {gauge.width, filled};
    // Picture and position move down by the same number of missing rows, so the gauge's lower edge
    // stays in place and only its top sinks.
    filling->scroll = {0, gauge.maxFilling - filled};
    filling->setPosition({gauge.x, gauge.fillingY + gauge.maxFilling - filled});
    bombTip->setPosition({0, gauge.fillingY - 8});
}

void SwordWeapon::showCharge() {
    bool full = javelinCharge >= javelinMaxCharge, some = javelinCharge > 0 && !full;
    javelinGlow->setVisible(full);
    chargeParticles->setEmitting(full);
    // This runs in each step, so a sound may only be started or stopped when its state really
    // changes; otherwise it would begin anew all the time.
    auto whenever = [this](const char* name, bool wanted) {
        wanted ? sound(name)->startIfNotPlaying() : sound(name)->stopIfPlaying();
    };
    whenever("JavelinChargedSound", full);
    // After the trigger is released the charge drains for a while, but without this sound.
    whenever("JavelinChargingSound", some && fireValue > 0);
    if (some) sound("JavelinChargingSound")->setPitch(0.5 + 3 * javelinCharge);
}

void SwordWeapon::showSpeed() {
    bladeParticles->setEmitting(started && pace > PARTICLES_FROM_SPEED);
    bladeSprite->setTint({1 + 5 * pace, 1 + 3 * pace, 1 + 3 * pace});
    // While the blade is out, fly and beginWayHome set the pitch of this same sound.
    if (!started || extending || retracting) return;
    moveSound->setPitch(0.5 + 0.5 * std::fabs(speed));
    // The volume rises from -14 and stops rising at +4, from a speed of 0.45 on. A carriage that
    // rolls without steering is 6 quieter.
    moveSound->setAdditionalVolume(-14 + std::min(18.0, std::fabs(speed) * 40) - (move.x == 0 ? 6 : 0));
}

void SwordWeapon::aim() {
    bool aims = isReady() && value(".sword.aimline");
    aimLine->setVisible(aims);
    aimRay->setOff(!aims);
    if (!aims) return;
    double length = AIM_LENGTH;
    if (Collider* seen = aimRay->object()) {
        length = aimRay->globalPosition().distanceTo(aimRay->point()) + AIM_DEPTH_IN_TARGET;
        if (auto monster = as<Monster>(seen)) monster->aim();
    }
    // The line is a child of the blade and turns with it, so straight up in its own coordinates is
    // where the tip points.
    aimLine->points = {{}, {0, -length}};
}

// Shows lightning on the blade now and then, and small sparks in between.
void SwordWeapon::sparkOn() {
    // The end of each animation calls this function again. Returning here breaks that chain, and
    // start or setElectricity has to begin it anew.
    if (!started || real(".sword.electricdamage") <= 0) return;
    bool idle = sparks->animation().starts_with("idle");
    auto& dice = Program::current->random;
    sparks->restart(idle ? "spark_" + std::to_string(dice.whole(0, 2))
                         : "idle_" + std::to_string(dice.whole(1, 3)));
}
