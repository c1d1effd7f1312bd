/*
 * Turns the charge and speed that the weapon sets into sound. Each physics step compares the
 * charge with that of the step before to tell whether it grows, starts or stops the two charge
 * sounds at the turning points, and then blends the loops that run all the time. After stop() the
 * charge is 0, so the next step sees it fall and ends the charge sounds.
 */
#include "content/weapons/tesla/ring/RingSounds.h"
#include "engine/math/Easing.h"
#include "systems/audio/Sound.h"

REGISTER(RingSounds, c) {}

namespace {
constexpr double REV_DECIBELS = -4, FASTEST_SPEED = 8;
// From the start of the sounds "Rev" and "PerfectCount" to the moment for a perfect shot.
constexpr double RECORDED_CHARGE_SECONDS = 1.25;
struct Loop {
    const char* name;
    double quiet, loud, low, high, shape;
};
constexpr Loop LOOPS[] = {{"WindupLoop", -24, -13, 0.6, 1.1, 2}, {"RingLoop", -24, -8, 0.6, 1.1, 0.6}};
} // namespace

void RingSounds::onReady() {
    for (auto& loop : LOOPS) child<Sound>(loop.name)->startSound();
}

void RingSounds::physicsStep(double dt) {
    auto rev = child<Sound>("Rev"), count = child<Sound>("PerfectCount");
    double growth = shotCharge - std::exchange(lastCharge, shotCharge);
    // A full charge no longer grows but still counts as held, or the sounds would break off at 1.
    bool grows = growth > 0 || shotCharge >= 1;
    if (grows && !std::exchange(pressing, true))
        for (auto sound : {rev, count}) { // they play as fast as the charge grows
            // A charge that needs 2.5 seconds grows by 0.4 a second; 0.4 * 1.25 - 1 = -0.5, half
            // the recorded speed. The start position skips what was charged before this step.
            sound->setAdditionalPitch(growth / dt * RECORDED_CHARGE_SECONDS - 1);
            sound->startSound(shotCharge * RECORDED_CHARGE_SECONDS);
        }
    if (!grows && std::exchange(pressing, false)) rev->stop(), count->stop();
    volume = lerp(volume, grows ? 0 : -14, atRate(grows ? 8 : 10, dt));
    pitch = lerp(pitch, grows ? 0 : -0.3, atRate(8, dt));
    rev->setAdditionalVolume(REV_DECIBELS + volume);
    for (auto& loop : LOOPS) {
        double share = ease(speed / FASTEST_SPEED, loop.shape);
        auto sound = child<Sound>(loop.name);
        sound->setAdditionalVolume(lerp(loop.quiet, loop.loud, share) + volume + startStop);
        sound->setAdditionalPitch(lerp(loop.low, loop.high, share) + pitch - 1);
    }
}
