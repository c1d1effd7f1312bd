/*
 * Moves the runner with its own simple jump physics, then fits light, animation and sound to the
 * result. In each step `run` turns the input into `move`, lets the engine slide the body and reads
 * back the velocity that is left. It also sets `rising` and `falling`, from which `animate` picks
 * the picture, so it has to come first.
 */
#include "content/tarrow/tarrow5/Tarrow5.h"
#include "content/tarrow/TarrowLight.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(Tarrow5, c) {}

namespace {
constexpr double SPEED_UNIT = 10; // pixels a second for 1 in `move`
// These count in units of `move`, not in pixels. A strength of 3 that shrinks by 5 a second lasts
// at most 0.6 seconds.
constexpr double JUMP_STRENGTH = 3, STRENGTH_LOSS_PER_SECOND = 5, JUMP_PUSH = 10, GRAVITY = 5,
                 FASTEST_FALL = 10, ACCELERATION_RATE = 20;
} // namespace

void Tarrow5::onBuilt() {
    Super::onBuilt();
    moveSound = child<Sound>("MoveSound");
}
void Tarrow5::init() {
    Super::init();
    Style->init(this);
}

double Tarrow5::currentSpeed() const { return Data->real(playerId, ".tarrow5.maxspeed"); }

// True if the player steers fully upward, or fully to an upper corner.
bool Tarrow5::wantsToJump() const {
    // Up is negative. An exact upper corner has y = -0.707 and just passes, while anything flatter
    // only runs.
    constexpr double FULL_INPUT = 0.995, UPWARD_INPUT_Y = -0.7;
    return moveDirectionInput.length() > FULL_INPUT && moveDirectionInput.y < UPWARD_INPUT_Y;
}

void Tarrow5::physicsStep(double dt) {
    Super::physicsStep(dt);
    if (killed) return;
    showLight();
    // `animate` is skipped here, so the running sound has to be stopped by hand.
    if (!canAct()) return moveSound->stopIfPlaying();
    if (isPlayedHere()) run(dt);
    animate();
    updateInteractables();
}

void Tarrow5::run(double dt) {
    // Closes a share of 20 * dt of the gap to the wanted speed: a third of it in a step of 1/60
    // second. Steps longer than 0.05 seconds would overshoot.
    move.x = float(move.x * (1 - ACCELERATION_RATE * dt) +
                   dt * moveDirectionInput.x * ACCELERATION_RATE * currentSpeed() / SPEED_UNIT);
    if (wantsToJump() && !rising && !falling) {
        rising = true;
        jumpStrengthLeft = JUMP_STRENGTH;
    }
    if (rising) {
        // Letting go sets the strength to 0, which ends the rise in the same step. A short press
        // thus gives a low jump.
        jumpStrengthLeft = wantsToJump() ? jumpStrengthLeft - STRENGTH_LOSS_PER_SECOND * dt : 0;
        if (jumpStrengthLeft <= 0) rising = false, falling = true;
    }
    // The push is 10 times the strength left, against a gravity of 5. It wins until the strength
    // is down to 0.5; after that the runner slows down, though still `rising`.
    if (rising || falling)
        move.y = float(
            std::min(move.y - std::max(jumpStrengthLeft, 0.0) * dt * JUMP_PUSH + GRAVITY * dt, FASTEST_FALL));

    setVelocity(move * SPEED_UNIT);
    // Snapping to the floor is on only for a grounded runner, so that it can't hold back a jump.
    floorSnap = rising || falling ? 0 : 2;
    moveAndSlide(dt);
    move = velocity() / SPEED_UNIT;
    if (isOnCeiling()) rising = false, falling = true, jumpStrengthLeft = 0;
    // The floor isn't asked while rising, as the first step of a jump may still touch it. Running
    // off an edge sets `falling`, which also rules out a jump in the air.
    if (!rising) falling = !isOnFloor();
    if (!rising && !falling) move.y = 0;
}

// Lets the lamp flicker, and switches it off above the ground.
void Tarrow5::showLight() {
    tarrowLight->setVisible(globalPosition().y >= 0);
    // A new size is drawn only when the last tween is over, so the flicker changes about every
    // 0.08 seconds.
    if (flicker && !flicker->isOver()) return;
    double size = Program::current->random.real(1, 1.05);
    flicker = &tarrowLight->tween().to(tarrowLight, "scale", Vec2(size, size), 0.08).ease(Easing::Cubic);
}

void Tarrow5::animate() {
    constexpr double LEAST_RUNNING_INPUT = 0.1;
    bool runs = std::abs(moveDirectionInput.x) > LEAST_RUNNING_INPUT;
    if (runs) tarrowSprite->flipX = moveDirectionInput.x < 0;
    tarrowSprite->play(rising ? "jump" : falling ? "fall" : runs ? "run" : "default");
    runs && !rising && !falling ? moveSound->startIfNotPlaying() : moveSound->stopIfPlaying();
}
