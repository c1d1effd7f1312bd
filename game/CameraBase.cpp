/*
 * Links a camera to the target it follows, turns the pointer into world coordinates, and shakes
 * the view. `shake` sets a strength and a duration, and `processShake` uses them up call by call,
 * moving the camera's offset along noise until the strength is zero. `targetPad` picks the gamepad
 * that rumbles along with it.
 */
#include "game/CameraBase.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "engine/ui/Control.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/options/Options.h"

REGISTER(CameraBase, c) {}

void CameraBase::onBuilt() { join("cameras"); }

void CameraBase::watch(CameraTarget* followed) {
    target = followed;
    playerId = followed->playerId;
    followed->registerCamera(this);
}

std::string CameraBase::getRelatedTeam() const { return as<Tarrow>(target) ? target->teamId : std::string(); }

Vec2 CameraBase::pointerInWorld() const {
    View& shown = view();
    Vec2 point = input().pointer();
    // A control may show the view as a picture that is moved and scaled.
    if (auto part = shown.ancestor<Control>())
        point = part->toLocal(point) * (shown.logicalSize() / part->size());
    return shown.toWorld(point);
}

void CameraBase::shake(double strength, double duration, double period, std::optional<Vec2> pos) {
    constexpr double FULL_WITHIN_PIXELS = 100, FADES_OVER_PIXELS = 500;
    // Strength 50 at intensity 1 gives 0.5; with the target 350 pixels from `pos`, half of that
    // remains.
    double s = strength / 100 * Options->shakeIntensity;
    if (Node2D* node = targetNode(); node && pos)
        s *= 1 -
             clamp((node->globalPosition().distanceTo(*pos) - FULL_WITHIN_PIXELS) / FADES_OVER_PIXELS, 0, 1);
    // A weaker shake doesn't interrupt; it is compared with what is left of the current one.
    if (s <= shakeStrength) return;
    shakeStrength = s;
    shakeDuration = shakeDurationMax = duration;
    if (shakeNoise) shakeNoise->frequency = std::min(1 / period, 1.0);
    if (int pad = targetPad(); pad >= 0) {
        constexpr double WEAK_SHAKE = 0.3; // up to this strength only the pad's weak motor turns
        // With `most` at 1, a shake of 0.5 turns both the weak and the strong motor at 0.3.
        double most = Options->vibrationStrength;
        input().rumble(pad, clamp(std::min(s, WEAK_SHAKE) * most, 0, 1),
                       clamp(clamp((s - WEAK_SHAKE) * 1.5, 0, 1) * most, 0, 1), 0.6 * duration);
    }
}

// The gamepad of the player whom this camera follows; -1: none. A single player may change devices at any
// time.
int CameraBase::targetPad() const {
    auto tarrow = as<Tarrow>(target);
    if (Options->useGamepad(tarrow ? tarrow->deviceId : ANY_DEVICE))
        return tarrow && tarrow->deviceId > 0 ? tarrow->deviceId - 1
                                              : std::max(0, Options->lastGamepadDeviceId);
    return -1;
}

void CameraBase::processShake(double delta) {
    if (GameWorld->paused) return;
    // Also keeps a zero duration out of the division below.
    if (shakeStrength <= 0 || shakeDuration <= 0) {
        shakeStrength = 0;
        return setOffset({});
    }
    shakeNoiseOffset += delta * SHAKE_NOISE_SCROLL_SPEED;
    double t = shakeNoiseOffset;
    if (shakeNoise)
        setOffset(2 * shakeStrength * SHAKE_CAMERA_MAX_OFFSET *
                  Vec2(shakeNoise->at(t, 0), shakeNoise->at(0, t)));
    shakeDuration -= delta;
    double passed = clamp(1 - shakeDuration / shakeDurationMax, 0, 1);
    // Each call scales what the last one left, so the fading adds up: halfway through, one call
    // keeps 0.75 of the strength.
    shakeStrength *= 1 - passed * passed;
}
