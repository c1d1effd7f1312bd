/*
 * Moves the fourth Tarrow, lets it carry and throw things, and chooses its animations and sounds.
 * In each physics step the player's own machine turns stick and task into the velocity `move` and
 * slides the body with it, while other machines estimate `move` from the change of position. Arms,
 * work, pictures and sounds then follow from `move` and `task`, so these must be settled first. A
 * Tarrow that can't act or is moved from outside leaves the step early, with its motion cleared.
 */
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Chips.h"
#include "content/tarrow/PlayerColour.h"
#include "content/tarrow/Shaft.h"
#include "content/tarrow/TarrowLight.h"
#include "content/tarrow/TileHitSounds.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "engine/net/Limits.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(Tarrow4, c) {
    c.field("tentacles", &Tarrow4::tentacles)
        .remote("playSoundsAndSparks", &Tarrow4::playSoundsAndSparks, FromOwner)
        .accepts(within(200)) // pixels; the Tarrow's arms are long, and other peers see it a little late
        .remote("callSquad", &Tarrow4::callSquad, FromHost);
}

namespace {
using Settings = Tarrow4GameplaySettings;
// Shorter direction vectors count as a released stick.
constexpr double NO_INPUT = 0.1;
constexpr double STANDING_SPEED = 5, DUST_SPEED = 10; // pixels a second
constexpr double SECONDS_FROZEN_AT_START = 0.5;       // after the Tarrow's creation
} // namespace

void Tarrow4::onBuilt() {
    Super::onBuilt();
    startRay = child<RayNode>("StartDrillHitTestRay");
    drillHit = child<AnimatedSprite>("DrillHit");
    drillHitParticles = child<Particles>("DrillHitParticles");
    tileHitSounds = child<TileHitSounds>("TileHitSounds");
    moveSound = child<Sound>("MoveSound");
    stillSound = child<Sound>("StillSound");
    rageLoop = descendant<Sound>("Rage_loop");
    // Both signals end in claw(), whose last argument tells a grip from a release.
    tentacles->tentacleAttached.connect(this, [this](Vec2 at, Node* surface) { claw(at, surface, true); });
    tentacles->tentacleDetached.connect(this, [this](Vec2 at, Node* surface) { claw(at, surface, false); });
}

void Tarrow4::init() {
    Super::init();
    Data->follow(this, playerId + ".tarrow4.movespeed", &Tarrow4::setPace, playerId);
    // Without this, the first step of a copy on another machine would take the distance from the
    // origin for a huge velocity.
    lastPlace = globalPosition();
    Style->init(this);
}

void Tarrow4::setSkin(const std::string& skin, const std::string& color) {
    Super::setSkin(skin, color);
    if (colorId != color) return; // the skin doesn't exist
    tentacles->setColor(remapColorIdPerPalette ? colourInPalette(color, {{"playerId", playerId}}) : color);
}

// ---- each step ----

void Tarrow4::physicsStep(double dt) {
    Super::physicsStep(dt);
    if (killed) return;
    // Tried again each step until it succeeds, since the Kolv may get its goblins later than the
    // Tarrow appears.
    if (!knowsGoblins) meetGoblins();
    tarrowLight->setVisible(globalPosition().y > 0);
    bool isBuffed = bonus(".tarrow.speedbuff") > 0 || bonus(".tarrow.drillbuff") > 0;
    buffedSprite->setVisible(isBuffed && !isInsideStation);
    // Stands before the early return, like the loss of speedup below, so both go on while the
    // Tarrow can't act.
    soundWork();
    if (task.work == Work::None) loseSpeedup(dt);
    if (!canAct() || externallyMoved) {
        if (isPlayedHere()) rest();
        move = {};
        setVelocity({});
        // Keeps the distance covered in this state from counting as velocity once normal steps
        // resume.
        lastPlace = globalPosition();
        // A Tarrow that can act but is moved from outside keeps its grips until they are stretched
        // too far; one that can't act lets go at once.
        canAct() ? tentacles->checkAndDetachOverstretched() : tentacles->letGo();
        moveSound->stopIfPlaying();
        if (externallyMoved) tarrowSprite->play("default");
        return;
    }

    // Counts only steps that get this far, so the freeze at the start lasts half a second of steps
    // in which the Tarrow could act.
    age += dt;
    // A copy that moved 2 pixels in 0.02 seconds gets a `move` of 100 pixels a second. The limit
    // keeps a sudden jump in position from giving an absurd speed.
    if (isPlayedHere())
        steer(dt);
    else
        move = ((globalPosition() - lastPlace) / dt).limitLength(Settings::MAX_FALL_SPEED);
    lastPlace = globalPosition();

    bool strikes = task.work == Work::Strike;
    const Tile* tile = isMiningMode ? tileInWork() : nullptr;
    // During a search the arms reach along the task's direction, otherwise where the stick points.
    tentacles->updateFollow(task.work == Work::Search ? task.way : moveDirectionInput, move, tile, strikes);
    if (!strikes) tentacles->checkAndDetachOverstretched();
    if (isPlayedHere()) {
        // Cleared after steer(), so that gravity can't build up speed during the freeze.
        if (age < SECONDS_FROZEN_AT_START) move = {};
        setVelocity(move);
        moveAndSlideCustom(dt);
        // Takes back the velocity that is left after sliding, so that speed lost against a wall
        // doesn't return in the next step.
        move = velocity();
    }
    isSpawningHole ? punchHole(dt) : dig();
    showBody();
    soundMove();
    updateInteractables();
}

double Tarrow4::currentSpeed() const {
    constexpr double CAMERA_SCALE = 23.3; // only raises the speed limit of cameras that follow the Tarrow
    return (bonus(".tarrow4.movespeed") + Settings::SPEED_BUFF_SCALE * bonus(".tarrow.speedbuff")) *
           CAMERA_SCALE;
}
double Tarrow4::climbingSpeed() const {
    double speed = setting(".tarrow4.movespeed") + Settings::SPEED_BUFF_SCALE * bonus(".tarrow.speedbuff");
    if (task.work != Work::Approach && task.work != Work::Search) return speed;
    return speed * lerp(Settings::MINING_POSITION_SPEED_MULTIPLIER_MIN,
                        Settings::MINING_POSITION_SPEED_MULTIPLIER_MAX, speedup(0.35));
}

void Tarrow4::steer(double dt) {
    Vec2 way = leadToShaft(*this, moveDirectionInput);
    // Inside a lift the Tarrow is faster on the way up.
    double lift = 2 * bonus(".tarrow.additionalupwardsspeed") * std::max(0.0, -double(way.y));
    // Only free climbing obeys the stick and gains from a lift. The other kinds of work take their
    // direction from the task or the hole.
    switch (task.work) {
    case Work::None: return climb(way, climbingSpeed() + lift, dt);
    case Work::Approach: return moveToWork(dt);
    case Work::Strike: return holdPosition(dt);
    case Work::Search: return climb(task.way, climbingSpeed(), dt);
    case Work::Punch:
    case Work::Knock: return climb(punchingWay(), climbingSpeed(), dt);
    }
}

// Climbs in the direction `way`. Damping is twice as strong as the push, so the Tarrow reaches only half of
// `speed`.
void Tarrow4::climb(Vec2 way, double speed, double dt, bool holdsBack) {
    // With no arm planted there is nothing to pull on, so neither the damping nor the speed limit
    // below applies.
    if (tentacles->getPlantedCount() == 0) return fall(way, dt);
    double damping = dt * Settings::MOVE_DECELERATION;
    // Brakes harder without input: with `damping` at 0.05 the speed is multiplied by 0.9 here and
    // by 0.95 at the end. Below STANDING_SPEED it is cut to zero, as damping alone would let the
    // Tarrow creep on.
    if (way.length() < NO_INPUT) {
        move *= 1 - 2 * damping;
        if (move.length() < STANDING_SPEED) move = {};
    } else if (move.length() > STANDING_SPEED) {
        double turn = 1 - move.normalized().dot(way.normalized()); // 0: straight on, 2: back
        // Takes away old speed in a turn: with `damping` at 0.1, a right angle keeps 90% of it and
        // a reversal 60%. The lower bound of 0 keeps a long step from flipping the motion.
        move *= std::max(0.0, 1 - damping * turn * turn);
    }
    Vec2 desired = way * speed;
    if (holdsBack) desired = tentacles->constrainMovement(desired, dt);
    Vec2 change = desired * (Settings::MOVE_ACCELERATION * dt);
    // Near the wanted speed the push shrinks to what is missing. A Tarrow that is already that
    // fast gets the full push, which can still change its direction.
    if (double missing = desired.length() - move.length(); missing > 0.01)
        change = change.limitLength(missing);
    move = (move * (1 - damping) + change).limitLength(speed);
}

void Tarrow4::fall(Vec2 way, double dt) {
    // Only the vertical speed is capped here. The stick can push sideways but neither slows nor
    // hastens the fall.
    move.y = std::min(move.y + Settings::GRAVITY * dt, Settings::MAX_FALL_SPEED);
    if (way.length() > NO_INPUT) move.x += float(way.x * Settings::AIR_CONTROL_SPEED * dt);
}

// ---- carrying ----

void Tarrow4::onAttached(Carryable* carryable) {
    if (isSpawningHole && isPlayedHere()) rest(); // punching a hole needs free hands
    // Prefers the arm that already carries something, so that everything stays in one arm.
    Tentacle* arm = tentacles->getCarryingTentacle();
    if (!arm) arm = tentacles->getAvailableCarryingTentacle();
    arm->grabResource(carryable);
    child<Sound>("Pickup")->startSound();
    // Past the limit the first thing in the list goes. Only the player's own machine decides this.
    if (int(carriedCarryables.size()) > Settings::MAX_CARRY && isPlayedHere())
        dropCarry(carriedCarryables[0]);
}

void Tarrow4::onDetached(Carryable* carryable) {
    if (Tentacle* arm = tentacles->getCarryingTentacle()) arm->dropResource(carryable);
    child<Sound>("Drop")->startSound();
}

// Drops one thing: gadgets and other finds before ore, and the newest first. If the stick is pushed, the
// thing is thrown.
bool Tarrow4::dropHit() {
    constexpr int64_t DROP_INTERVAL_MSEC = 100;
    constexpr double LEAST_THROWING_INPUT = 0.3;
    Tentacle* arm = tentacles->getCarryingTentacle();
    int64_t now = Program::current->milliseconds();
    // dropHold() comes here too, so a held button drops at most one thing every 100 milliseconds.
    if (!canAct() || !arm || arm->isGrabbing || now - lastDrop < DROP_INTERVAL_MSEC) return false;
    Carryable* chosen = nullptr;
    // A later entry replaces the choice unless that would swap a find for ore. For find A, ore,
    // find B, ore the result is B.
    for (auto& each : arm->carriedResources)
        if (each && (!chosen || chosen->carryableType == "resource" || each->carryableType != "resource"))
            chosen = each;
    if (!chosen) return false;
    lastDrop = now;
    dropCarry(chosen);
    // The throw comes after dropCarry(), since it acts on a thing that is no longer carried. Its
    // force doesn't depend on how far the stick is pushed.
    if (moveDirectionInput.length() > LEAST_THROWING_INPUT)
        Level->drops->networkThrowDrop(chosen->UID, moveDirectionInput.normalized() * Settings::THROW_FORCE);
    return true;
}

void Tarrow4::holdHandle(Node2D* handle) { tentacles->holdHandle(handle); }

// ---- pictures ----

void Tarrow4::disableEffects() {
    if (isPlayedHere()) rest();
    tentacles->letGo();
    showArms(0, 0.15);
    for (auto sound : {stillSound, moveSound, rageLoop}) sound->stopIfPlaying();
}
void Tarrow4::enableEffects() { showArms(1, 0.2); }

void Tarrow4::showArms(double opacity, double seconds) {
    // Must come before the fade, because an earlier fade-out ended by hiding the arms.
    if (opacity > 0) tentacles->show();
    tentacles->setAwake(opacity <= 0); // in single player, sitting down pauses the game
    tentacles->tween().to(tentacles, "opacity", opacity, seconds).call([this, opacity] {
        tentacles->setVisible(opacity > 0);
    });
}

void Tarrow4::showBody() {
    // Dust appears only while the Tarrow still drifts after the stick was released.
    trailParticles->setEmitting(moveDirectionInput.length() < NO_INPUT && move.length() > DUST_SPEED);
    if (trailParticles->isEmitting()) trailParticles->settings.own().direction = -move.normalized();
    constexpr double SLOWEST_ANIMATION = 0.6, ANIMATION_SPEEDUP = 1.6;
    // Punches play at 0.6 to 2.2 times normal speed; half the speedup gives 1.4.
    tarrowSprite->setSpeed(isMiningMode ? SLOWEST_ANIMATION + ANIMATION_SPEEDUP * speedup(1) : 1);
    tarrowSprite->play(look());
}

std::string Tarrow4::look() {
    constexpr double CLEAR_DIFFERENCE = 1.3;
    Vec2 way = isMiningMode ? task.way : move;
    // A hole's task has no direction, so the Tarrow faces the cell itself.
    if (isSpawningHole) way = Level->map->getTilePos(task.cell) - globalPosition();
    Vec2 size = way.abs();
    if (task.work == Work::None && way.length() <= DUST_SPEED) return "default";
    // The old axis stays until the other is clearly longer, which stops flicker on diagonals. A
    // way of 10 across and 12 down keeps whichever look it had: 12 is not above 13, and 10 is not
    // above 15.6.
    looksSideways = looksSideways ? size.y <= CLEAR_DIFFERENCE * size.x : size.x > CLEAR_DIFFERENCE * size.y;
    std::string side = looksSideways ? (way.x < 0 ? "left" : "right") : (way.y < 0 ? "up" : "down");
    return isMiningMode ? "punch_" + side : side;
}

// Plays the sound of a claw that grips or lets go: a pat on rock, a clink on metal.
void Tarrow4::claw(Vec2 at, Node* surface, bool grips) {
    constexpr double ROCK_TOP_Y = 40; // above this height there is no rock to scratch
    // No surface counts as rock.
    auto body = as<Collider>(surface);
    bool isMetal =
        surface && ((body && body->isOnLayer(Const::LAYER_TENTACLE_ATTACHABLE)) || surface->ancestor<Kolv>());
    std::string name = grips ? "TentacleAttach" : "TentacleDetach";
    child<Sound>(name + (isMetal ? "MetalSound" : "Sound"))->startSound();
    if (at.y <= ROCK_TOP_Y) return;
    auto& kind = grips ? (isMetal ? Settings::METAL_ATTACH : Settings::ATTACH)
                       : (isMetal ? Settings::METAL_DETACH : Settings::DETACH);
    Random& dice = Program::current->random;
    // Sparks and dirt fly from the grip towards the body.
    double back = at.angleToPoint(globalPosition()), least = kind.IMPULSE_MIN, most = kind.IMPULSE_MAX;
    Chips{at, back, 0.6, least, most, kind.SCALE}.sparks(*this, kind.sparks + dice.whole(0, 1));
    // The test keeps the random extra piece from appearing for kinds that have no dirt at all.
    if (kind.dirt > 0)
        Chips{at, back, 0.8, 1.5 * least, 1.5 * most, kind.SCALE}.dirt(kind.dirt + dice.whole(0, 1),
                                                                       Level->map->getTileCoord(at), "dirt");
}

// ---- sounds ----

// Sets the volume of grips. A faster Tarrow grips more often, so each grip is softer.
void Tarrow4::setPace(std::string owner, double speed) {
    constexpr double TIER_SPEEDS[] = {165, 200, 265}, DECIBELS_PER_TIER = -2;
    if (owner != playerId) return;
    // A speed of 210 reaches the tiers 165 and 200, so grips on rock get 4 decibels softer. The
    // metal sounds keep their volume.
    double volume = DECIBELS_PER_TIER *
                    double(std::ranges::count_if(TIER_SPEEDS, [=](double tier) { return speed >= tier; }));
    for (auto name : {"TentacleAttachSound", "TentacleDetachSound"})
        child<Sound>(name)->setAdditionalVolume(volume);
}

void Tarrow4::soundMove() {
    // Called each step, so the loops start only if they aren't playing yet; one of the two runs at
    // a time.
    bool moves = move.length() > DUST_SPEED;
    moves ? moveSound->startIfNotPlaying() : moveSound->stopIfPlaying();
    moves ? stillSound->stopIfPlaying() : stillSound->startIfNotPlaying();
}
