/*
 * Flies the Tarrow and matches its pictures and sounds to the flight. In each physics step the
 * steering input accelerates `move`, the towed load lowers the speed limit, and fly() moves the
 * body within that limit. The distance really covered then decides the pose. `hitCooldown`,
 * `moveSlowdown` and `spriteLockDuration` carry the after-effects of a drill blow from step to
 * step: they hold back the next blow, the acceleration and the change of pose.
 */
#include "content/tarrow/tarrow1/Tarrow1.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Shaft.h"
#include "content/tarrow/TarrowLight.h"
#include "content/tarrow/TileHitSounds.h"
#include "content/tarrow/carryline/CarryLine.h"
#include "engine/net/Limits.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(Tarrow1, c) {
    constexpr Limit angle = between(-10, 10); // radians
    // The sparks' place may be this far from the Tarrow, which may have flown on since the call was sent.
    constexpr double FARTHEST_SPARKS_PIXELS = 300;
    // The limits follow the order of the arguments. For emitSparks() they cover hitPosition,
    // tileCoord, hitsNeeded and rotation.
    c.remote("play_drill_anim", &Tarrow1::playDrillAnim, FromOwner)
        .accepts(angle)
        .remote("emit_sparks", &Tarrow1::emitSparks, FromOwner)
        .accepts(within(FARTHEST_SPARKS_PIXELS), usualLimit, usualLimit, angle);
}

namespace {
constexpr Vec2 THRUSTER_IDLE_DIR_L{-0.5, 1}, THRUSTER_IDLE_DIR_R{0.5, 1};
constexpr double THRUSTER_IDLE_SPEED = 40;       // of the jets' particles, in pixels a second
constexpr double FLAME_LEAN_RADIANS = 0.7;       // at full sideways speed
constexpr double FALLING_FLAME_SHARE = 0.4;      // how much of the flames' length is left on the way down
constexpr double FLAME_GROWTH_PER_STAGE = 0.15;  // how much longer the flames are with each better jetpack
constexpr double LEAST_SPEED_SHARE = 0.2;        // share of the speed that remains under any load
constexpr double GROANING_SLOWDOWN = 0.5;        // the line groans once this share of the speed is lost
constexpr double LEAST_ACCELERATION_SHARE = 0.1; // share of the acceleration left after any drill blow
constexpr double LEAST_MOTION = 0.35;            // with less input and motion, the Tarrow is drawn hovering
// The engine's sound stops this long after the player has stopped steering, and starts this long after the
// player has begun.
constexpr double FULL_STOP_SECONDS = 0.2, FULL_START_SECONDS = 0.1;
} // namespace

void Tarrow1::onBuilt() {
    Super::onBuilt();
    // Methods such as init() and animate() use these pointers without a test, so the scene must
    // contain nodes with these names.
    drillSprite = descendant<AnimatedSprite>("drill_sprite");
    drillHit = descendant<AnimatedSprite>("drill_hit");
    drillHitParticles = descendant<Particles>("drill_hit_particles");
    thrusterLeft = descendant<Particles>("thruster_left");
    thrusterRight = descendant<Particles>("thruster_right");
    thrusterLeftBoost = descendant<AnimatedSprite>("thruster_left_boost");
    thrusterRightBoost = descendant<AnimatedSprite>("thruster_right_boost");
    tileHitSounds = child<TileHitSounds>("TileHitSounds");
    for (auto [sound, name] :
         {std::pair(&carryLineSound, "CarryLine"), std::pair(&carryLoadSound, "CarryLoadSound"),
          std::pair(&carryLineBreak, "CarryLineBreak"), std::pair(&carryLineStretch, "CarryLineStretch"),
          std::pair(&carryLineGroan, "CarryLineGroan"), std::pair(&moveSound, "MoveSound"),
          std::pair(&moveStartSound, "MoveStartSound"), std::pair(&moveStopSound, "MoveStopSound"),
          std::pair(&stillSound, "StillSound"), std::pair(&pickupSound, "Pickup"),
          std::pair(&dropSound, "Drop")})
        *sound = child<Sound>(name);
}

// The base class makes the Tarrow invisible, so its lamp is switched off, too.
void Tarrow1::asMovementDummy() {
    Super::asMovementDummy();
    tarrowLight->kill();
}

void Tarrow1::onEnter() {
    Super::onEnter();
    drillSprite->hide();
}

void Tarrow1::init() {
    Super::init();
    setJetpackStage(0);
    Data->follow(this, playerId + ".tarrow1.jetpackstage", &Tarrow1::jetpackBought, playerId);
    tarrowSprite->setFrame(0);
    unfocusUsable();
    unfocusCarryable();
    hitCooldown = 0;
    enableEffects();
    drillHit->setFrame(drillHit->frameCount() - 1); // the last frame is empty
    Style->init(this);
    for (auto tutorial : {"tarrow1_pickup", "tarrow1_drop"}) Level->addTutorial(this, tutorial, playerId);
    for (auto achievement : {"TARROW1_SHOPPINGBAG", "TARROW1_SPEED"})
        Achievements->addIfOpen(this, achievement, playerId);
}

void Tarrow1::kill() {
    // The list is emptied before the lines are freed, so nothing that runs meanwhile finds a
    // half-freed list. A line may already be gone, as it also frees itself.
    for (auto& line : std::exchange(carryLines, {}))
        if (line) line->free();
    Super::kill();
}

void Tarrow1::jetpackBought(std::string owner, int stage) {
    // `owner` is the id that init() passed when it began to follow the value. News for an earlier
    // id is ignored if playerId has changed since.
    if (owner == playerId) setJetpackStage(stage);
}

// ---- each step ----

void Tarrow1::physicsStep(double dt) {
    Super::physicsStep(dt);
    if (killed) return;
    updateCarryLines();
    if (isInsideStation || disabled) return rest();

    updateJetpackThrusterVisuals(move, isSteered(), dt);
    // Taken before checkCarryLines(), so this step's speed counts the load as it was before that
    // check.
    double load = carryLoad();
    double speed = accelerate(dt);
    checkCarryLines();
    pullCarryables();
    // With a setting of 10 and a load of 3, the slowdown is 0.3, which leaves 0.7 of
    // speedUnderLoad(). The slowdown itself has no upper limit; the minimum in the next line keeps
    // a heavily laden Tarrow moving.
    carrySlowdown = 0.01 * setting(".tarrow1.speedlosspercarry") * load;
    double left = std::max(LEAST_SPEED_SHARE, speedUnderLoad() * (1 - carrySlowdown));
    Vec2 travelled = fly(speed * left, dt);

    hitCooldown -= dt;
    // Removes the rounding error of repeated subtraction, because drilling and the trail wait for
    // a cooldown of exactly 0.
    if (hitCooldown < 1e-9) hitCooldown = 0;
    if (isPlayedHere() && isSteered() && hitCooldown == 0 && !isMovementDummy) drillCheck();

    // Without a slowdown the volume is -30. It rises by 5 for each tenth and stays at -2 from a
    // slowdown of 0.56 on.
    carryLoadSound->baseVolume = std::min(-2.0, -30 + 50 * carrySlowdown);
    isSteered() && left <= 1 - GROANING_SLOWDOWN ? carryLineGroan->startIfNotPlaying()
                                                 : carryLineGroan->stopIfPlaying();
    showBuff();
    showTrail();
    animate(travelled, dt);
    updateInteractables();
}

// Takes the place of flying while the Tarrow is in a station or disabled. animate() and its
// soundMove() don't run then, so the sounds of flight have to be stopped here. Loads are still
// pulled.
void Tarrow1::rest() {
    buffedSprite->hide();
    moveSound->stopIfPlaying();
    carryLoadSound->stopIfPlaying();
    carryLineGroan->stopIfPlaying();
    pullCarryables();
}

double Tarrow1::currentSpeed() const {
    return setting(".tarrow1.maxspeed") + bonus(".tarrow.speedbuff") +
           bonus(".tarrow.additionalupwardsspeed") * std::abs(move.normalized().y);
}

// Accelerates `move`. Returns the speed that it could reach without a load.
double Tarrow1::accelerate(double dt) {
    double speed = currentSpeed(), braking = dt * setting(".tarrow1.deceleration");
    moveSlowdown *= 1 - dt * setting(".tarrow1.slowdownrecovery");
    Vec2 way = leadToShaft(*this, moveDirectionInput), desired = way * speed, input = way.abs();
    // Brakes the Tarrow's drift to the side when it is steered straight along an axis.
    if (input.x < 0.1 && input.y > 0.9) move.x *= float(1 - braking);
    // This comes on top of the general braking below: if `braking` is 0.1, the drift keeps 0.9 *
    // 0.9 = 0.81 of its speed in this step.
    if (input.y < 0.1 && input.x > 0.9) move.y *= float(1 - braking);

    double push =
        dt * setting(".tarrow1.acceleration") * std::max(LEAST_ACCELERATION_SHARE, 1 - moveSlowdown);
    // The push can add no more than the gap between the wanted and the present speed: at 90 of 100
    // it is at most 10. At full speed it is zero, so a turn takes effect as braking makes room for
    // it.
    Vec2 change = (desired * push).limitLength(std::max(0.0, desired.length() - move.length()));
    move = move * (1 - braking) + change;
    return speed;
}

Vec2 Tarrow1::fly(double maxSpeed, double dt) {
    // Clearing the input as well makes isSteered() false, so the rest of the step treats the
    // Tarrow as not steered.
    if (externallyMoved) move = moveDirectionInput = {};
    move = move.limitLength(maxSpeed);
    setVelocity(move);
    Vec2 from = position();
    // On other peers the body isn't moved here, so the result is zero and animate() goes by the
    // input alone.
    if (isPlayedHere()) moveAndSlideCustom(dt);
    return position() - from;
}

// ---- pictures ----

void Tarrow1::showBuff() {
    buffedSprite->setVisible(bonus(".tarrow.speedbuff") > 0 || bonus(".tarrow.drillbuff") > 0);
}

void Tarrow1::showTrail() {
    trailParticles->setEmitting(isSteered() && hitCooldown == 0 && spriteLockDuration <= 0);
    if (isSteered()) trailParticles->settings.own().direction = -moveDirectionInput;
}

void Tarrow1::animate(Vec2 travelled, double dt) {
    // While the drilling pose lasts, neither the flying pose nor soundMove() is updated, so the
    // timers of the engine's sound stand still, too.
    if (spriteLockDuration > 0) {
        spriteLockDuration -= dt;
        return;
    }
    drillSprite->hide();
    drillSprite->stop();
    Vec2 way = moveDirectionInput;
    // The distance is in pixels a step, so it can outweigh the input, whose direction counts alone
    // when the Tarrow hardly moves. Input to the left with a slide of 2 pixels to the right shows
    // "right". On an exact diagonal the sideways pose wins, because of the factor 0.95 below.
    if (travelled.length() > 0.15) way += travelled;
    auto look = way.length() < LEAST_MOTION                ? "default"
                : std::abs(way.x) > 0.95 * std::abs(way.y) ? (way.x < 0 ? "left" : "right")
                                                           : (way.y < 0 ? "up" : "down");
    tarrowSprite->play(look + animationSuffix);
    soundMove(dt);
}

void Tarrow1::setJetpackStage(int stage) {
    trailParticles->amount = 20 + 8 * stage;
    trailParticles->settings.own().speed = {12.0 + stage, 12.0 + stage};
    moveSound->setAdditionalPitch(0.05 * stage);
}

void Tarrow1::updateJetpackThrusterVisuals(Vec2 move, bool moving, double delta) {
    // The jets turn and change speed faster when steered (12) than when they settle back to idling
    // (7).
    double speed = THRUSTER_IDLE_SPEED + (moving ? move.length() : 0), rate = atRate(moving ? 12 : 7, delta);
    // At stage 2 the flames are 1.3 times as long and, by the mean with 1, 1.15 times as wide. A
    // jet that blows straight down keeps this length, one that blows sideways 0.7 of it, and one
    // that blows up 0.4.
    double length = 1 + FLAME_GROWTH_PER_STAGE * bonus(".tarrow1.jetpackstage");
    auto blow = [&](Particles* jet, AnimatedSprite* flame, Vec2 idle) {
        flame->play(moving ? "boosting" : "idle");
        auto& settings = jet->settings.own();
        Vec2 goal = moving ? -move.normalized() : idle;
        settings.direction = settings.direction.lerp(goal, rate).normalized();
        // The particles' present speed serves as the memory between steps, so it nears its goal
        // gradually. Both ends of the range are set alike, so `low` stands for both.
        double now = lerp(settings.speed.low, speed, rate);
        settings.speed = {now, now};
        flame->setRotation(-FLAME_LEAN_RADIANS * settings.direction.x);
        // On the way down the flames are short.
        flame->setScale(
            {(1 + length) / 2, length * lerp(FALLING_FLAME_SHARE, 1, (1 + settings.direction.y) / 2)});
    };
    blow(thrusterLeft, thrusterLeftBoost, THRUSTER_IDLE_DIR_L);
    blow(thrusterRight, thrusterRightBoost, THRUSTER_IDLE_DIR_R);
}

void Tarrow1::disableEffects() {
    thrusterLeft->setEmitting(false);
    thrusterRight->setEmitting(false);
    thrusterLeftBoost->hide();
    thrusterRightBoost->hide();
    stillSound->stop();
}
void Tarrow1::enableEffects() {
    thrusterLeft->setEmitting(true);
    thrusterRight->setEmitting(true);
    thrusterLeftBoost->show();
    thrusterRightBoost->show();
    stillSound->startSound();
}

// ---- sounds ----

void Tarrow1::soundMove(double dt) {
    bool moves = isSteered(), sounds = moveSound->shouldPlay;
    // Each timer runs only while the sound and the steering disagree, and returns to 0 once they
    // agree. A tap of 0.05 seconds therefore doesn't start the engine's sound, and a gap of 0.1
    // seconds in the steering doesn't stop it.
    moveStopSoundPlayBuffer = sounds && !moves ? moveStopSoundPlayBuffer + dt : 0;
    moveStartSoundPlayBuffer = !sounds && moves ? moveStartSoundPlayBuffer + dt : 0;
    if (moveStopSoundPlayBuffer > FULL_STOP_SECONDS) {
        moveSound->stop();
        carryLoadSound->stop();
        moveStopSound->startSound();
        stillSound->startSound();
    }
    if (moveStartSoundPlayBuffer > FULL_START_SECONDS) {
        moveSound->startSound();
        carryLoadSound->startSound();
        moveStartSound->startSound();
        stillSound->stop();
    }
}
