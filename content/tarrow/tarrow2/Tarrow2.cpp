/*
 * Sets up and saves the sphere shooter, limits the remote calls that its owner may send, and in
 * each physics step flies it and lets it dig by hand. Loads, cooldowns and pictures advance on
 * every peer, but digging, steering and reloading run only where its player plays. drill() comes
 * before steer(), which brakes by the fresh pushTime; steer() in turn measures lastFrameVel, by
 * which the next drill() tells pushing from sliding. Remote calls carry the start and the end of
 * digging to the other peers.
 */
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Shaft.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow2/AmmoPath.h"
#include "content/tarrow/tarrow2/BallExplodeArea.h"
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/BallSplitArea.h"
#include "content/tarrow/tarrow2/BundleResourceTracker.h"
#include "engine/net/Limits.h"
#include "engine/physics/RayNode.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/StoreTools.h"
#include "systems/style/Style.h"

REGISTER(Tarrow2, c) {
    // The place of a reflecting disc may be this far from the Tarrow, which may have flown on since the call
    // was sent.
    constexpr double FARTHEST_FIELD_PIXELS = 300;
    constexpr Limit tileType{"the type of a tile", [](const Limit&, const Object&, const Value& type) {
                                 // The type is part of a child node's name, and may not be a path.
                                 return Utils::isPlainId(type.text());
                             }};
    // The limits stand in the order of each method's arguments, so a changed signature needs its
    // limits changed with it. For networkShootPinball they are place, size, extraSpeed,
    // startingForce, generation and UID, whose 64-bit type is held to 32 bits here.
    c.field("ballSplitArea", &Tarrow2::ballSplitArea)
        .field("ballExplodeArea", &Tarrow2::ballExplodeArea)
        .remote("networkShootPinball", &Tarrow2::networkShootPinball, FromOwner)
        .accepts(usualLimit, between(0.01, 1.36), between(0, 1000), between(-151, 151), between(1, 20),
                 between(0, UINT32_MAX))
        .remote("createBallReflectArea", &Tarrow2::createBallReflectArea, FromOwner)
        .accepts(within(FARTHEST_FIELD_PIXELS))
        .onlyIf(&Tarrow2::reflects)
        .remote("ballSplitAreaCatch", &Tarrow2::ballSplitAreaCatch, FromOwner)
        .onlyIf(&Tarrow2::splits)
        .remote("ballExplodeAreaExplode", &Tarrow2::ballExplodeAreaExplode, FromOwner)
        .onlyIf(&Tarrow2::implodes)
        .remote("putImplosion", &Tarrow2::putImplosion, FromOwner)
        .accepts(usualLimit, usualLimit, between(0, 60))
        .remote("playBundleSound", &Tarrow2::playBundleSound, FromOwner)
        .accepts(between(1, 1000))
        .remote("play_ball_drill_anim", &Tarrow2::playBallDrillAnim, FromOwner)
        .accepts(tileType)
        .remote("stop_ball_drill_anim", &Tarrow2::stopBallDrillAnim, FromOwner);
}

void Tarrow2::onBuilt() {
    // The names must match the nodes of the scene: rest(), for one, uses the sounds without
    // checking for null.
    Super::onBuilt();
    for (auto [part, name] :
         {std::pair(&drillParticles, "DrillParticles"), std::pair(&stoppedParticles, "StoppedParticles"),
          std::pair(&collectSpriteParticles, "CollectSpriteParticles")})
        *part = descendant<Particles>(name);
    drillSprite = descendant<AnimatedSprite>("DrillSprite");
    reflectCooldownSprite = descendant<AnimatedSprite>("ReflectCooldownSprite");
    ammoPath = descendant<AmmoPath>("AmmoPath");
    collectSprite = descendant<Line>("CollectSprite");
    aimIndicator = child<Node2D>("AimIndicator");
    carryDropsArea = descendant<Shape>("CarryDrops");
    carryNotDropsArea = descendant<Shape>("CarryNotDrops");
    chargeCollectAmbience = child<Sound>("ChargeCollectAmbience");
    moveSound = child<Sound>("MoveSound");
    moveFastSound = child<Sound>("MoveFastSound");
}

void Tarrow2::init() {
    constexpr double FIRST_SPHERE_SECONDS = 4; // until the first sphere is loaded
    bool isNew = !initialized;
    Super::init();
    // With a spherereload of 10 the count starts at 6, which leaves 4 seconds. A Tarrow that was
    // initialized before keeps its count.
    if (isNew) currentSphereReload = setting(".tarrow2.spherereload") - FIRST_SPHERE_SECONDS;
    unfocusUsable();
    unfocusCarryable();
    Data->follow(this, teamId + ".monsters.wavepresent", &Tarrow2::waveChanged);
    Data->follow(this, playerId + ".tarrow2.reflectsphere", &Tarrow2::reflectBought, playerId);
    ballSplitArea->start(playerId);
    ballExplodeArea->start(playerId);
    BundleResourceTracker::ensure();
    Style->init(this);
    for (auto tutorial : {"tarrow2_intro", "tarrow2_bundle", "tarrow2_guidance"})
        Level->addTutorial(this, tutorial, playerId);
    Achievements->addIfOpen(this, "TARROW2_AMMO", playerId);
}

// ---- saves ----

Dict Tarrow2::serialize() const {
    Dict data = Super::serialize();
    data.set("remainingSpheres", remainingSpheres);
    data.set("currentSphereReload", currentSphereReload);
    data.set("ballActionCooldown", ballActionCooldown);
    data.set("reloadOnNextConsoleExit", reloadOnNextConsoleExit);
    return data;
}
void Tarrow2::deserialize(const Dict& data) {
    Super::deserialize(data);
    // A key that the save lacks leaves the present value. Only the number of spheres is clamped;
    // the others are taken as they stand.
    remainingSpheres = clamp(data.get("remainingSpheres", remainingSpheres), 0, 255);
    currentSphereReload = data.get("currentSphereReload", currentSphereReload);
    ballActionCooldown = data.get("ballActionCooldown", ballActionCooldown);
    reloadOnNextConsoleExit = data.get("reloadOnNextConsoleExit", reloadOnNextConsoleExit);
}

// ---- each step ----

void Tarrow2::physicsStep(double dt) {
    Super::physicsStep(dt);
    if (killed) return;
    bool isBuffed = bonus(".tarrow.speedbuff") > 0 || bonus(".tarrow.drillbuff") > 0;
    // This comes before the return below, so that the sprite is also hidden once the Tarrow can't
    // act.
    buffedSprite->setVisible(isBuffed && canAct());
    if (!canAct()) return rest();

    pullLoads();
    coolDown(dt);
    if (isPlayedHere()) {
        drill(dt);
        steer(dt);
        reload(dt);
    }
    showDrilling();
    animate(dt);
    updateCollectCharge(dt);
    soundPull();
    showPull();
    updateInteractables();
    showAim(dt);
}

// Stops digging and pulling. Called while its player sits or a teleporter holds the Tarrow.
void Tarrow2::rest() {
    // Called directly instead of being sent, because rest() isn't limited to the player's own
    // peer.
    if (pushing) stopBallDrillAnim();
    pushTime = 0;
    showDrilling();
    for (auto sound : {moveSound, moveFastSound, chargeCollectAmbience}) sound->stopIfPlaying();
    collectRelease();
    // The charge drops at once, since updateCollectCharge() isn't reached during a rest and
    // couldn't let it fade.
    collectCharge = 0;
    showPull();
}

// ---- flying ----

double Tarrow2::currentSpeed() const {
    // The last bonus counts by the vertical share of the direction, downwards too: flying along
    // (0.6, 0.8) gives 80% of it.
    return setting(".tarrow2.maxspeed") + bonus(".tarrow.speedbuff") +
           bonus(".tarrow.additionalupwardsspeed") * std::abs(move.normalized().y);
}

// The factors multiply: two loads with a slowdown of 0.2 and one carrier each leave 0.8 * 0.8 =
// 0.64 of the speed. With two carriers each, the slowdown is halved, which leaves 0.81.
double Tarrow2::loadSlowdown() const {
    double share = 1;
    for (auto& each : carriedCarryables)
        if (each) share *= 1 - each->additionalSlowdown / std::max(1, each->carrierCount());
    return share;
}

// Each further load slows the Tarrow down more: three cost a sixth of its speed, five cost four fifths.
double Tarrow2::topSpeed() const {
    constexpr double LEAST_PULLING_FACTOR = 30, LEAST_LOADED_FACTOR = 24, SLOWDOWN_PER_CUBED_LOAD = 0.0065;
    double least = setting(".tarrow2.minspeed"), speed = currentSpeed(),
           loads = double(carriedCarryables.size());
    // minspeed acts as a factor, not as a speed. With 1 and a currentSpeed() of 60, pulling slows
    // the Tarrow until the floor of 30 is reached at a charge of 1/6.
    double pulling = std::max(least * LEAST_PULLING_FACTOR, least * speed * (1 - 3 * collectCharge));
    // From six loads on the floor alone counts, because 216 * 0.0065 = 1.404 would make the speed
    // negative.
    double loaded =
        std::max(least * LEAST_LOADED_FACTOR, speed * (1 - loads * loads * loads * SLOWDOWN_PER_CUBED_LOAD));
    // The stricter of the two limits holds; they don't add up. loadSlowdown() comes last and may
    // push the result below both floors, but not below 0.
    return std::max(0.0, std::min(pulling, loaded) * loadSlowdown());
}

void Tarrow2::steer(double dt) {
    constexpr double SHARPEST_TURN = 8, DOUBLE_BRAKING_SPEED = 25;
    Vec2 input = leadToShaft(*this, moveDirectionInput), size = input.abs();
    if (externallyMoved) input = move = moveDirectionInput = {};

    // When the player steers elsewhere, the speed in the old direction fades.
    double turn = 1 - input.dot(move.normalized());
    // Damps the speed across the stronger axis of the input; on an exact diagonal neither axis is
    // damped. Flying down and steering right gives turn 1 and sharp 8, so at 60 steps a second
    // each step keeps 1 - 8/60, about 87%, of the downward speed.
    auto straighten = [&](float& aside, double wanted, double unwanted) {
        double sharp = unwanted > 0 ? std::min(SHARPEST_TURN, wanted / unwanted) : SHARPEST_TURN;
        aside *= float(1 - dt * turn * sharp);
    };
    if (size.x > size.y) straighten(move.y, size.x, size.y);
    if (size.y > size.x) straighten(move.x, size.y, size.x);

    double share = clamp(move.length() / std::max(currentSpeed(), 1.0), 0, 1), along = move.dot(input);
    // The push is full up to 4% of the top speed (1.2 - 0.2 = 1) and falls to a fifth at 100% (1.2
    // - 1). A turn of 0.4 or more restores it fully even there.
    double push =
        setting(".tarrow2.acceleration") * std::min(1.0, 1.2 + 2 * std::max(0.0, turn) - std::sqrt(share));
    Vec2 change = input * ((push + bonus(".tarrow.speedbuff")) * dt * 3);
    if (input == Vec2())
        move *= 1 - dt * setting(".tarrow2.deceleration");
    else if (along < 0)
        change *= 1 - along / DOUBLE_BRAKING_SPEED;
    move += change;
    // The factor is 1 up to 0.1 seconds, 0.5 at 0.35 and 0 from 0.6 on, and it applies anew in
    // each step. So the Tarrow has stopped before digging begins.
    move *= clamp(1 - (pushTime - 0.1) * 2, 0, 1); // the Tarrow slows down while it pushes against rock
    move = move.limitLength(topSpeed());

    setVelocity(move);
    Vec2 from = position();
    moveAndSlideCustom(dt);
    // Taking the velocity back after the slide drops the part that a wall has stopped; otherwise
    // it would build up against the rock.
    move = velocity();
    lastFrameVel = (position() - from) / dt;
}

// ---- digging by hand ----

Tile* Tarrow2::tileAhead(Vec2* touch) const {
    // `touch` stays unset without an input, and is also written when the ray hits something that
    // can't be dug, so it is meaningful only together with a returned tile.
    if (moveDirectionInput == Vec2() || isMovementDummy) return nullptr;
    drillHitTestRay->setRotation(moveDirectionInput.angle());
    Hit hit = drillHitTestRay->castNow();
    if (touch) *touch = hit.point;
    auto tile = as<Tile>(hit.object);
    return tile && StoreTools::isDestructable(tile) ? tile : nullptr;
}

void Tarrow2::drill(double dt) {
    constexpr double SLIDING_SPEED = 35; // along the rock; at this speed the hand no longer pushes
    constexpr double TOUCH_SECONDS = 0.4, DIG_SECONDS = 0.8; // until the animation begins, and until it digs
    Tile* tile = tileAhead();
    if (!tile) {
        // Only a step without a tile ahead resets the time. Sliding on to a neighbouring tile
        // keeps it, so digging continues without a new delay.
        pushTime = 0;
        if (pushing) synchronizer->networkRpc(remote(this, &Tarrow2::stopBallDrillAnim), true);
        return;
    }
    double haste = 1 + bonus(".tarrow.drillbuff");
    // At 17.5 pixels a second the time grows at half speed, and from 35 on it stands still, but it
    // doesn't shrink.
    pushTime += dt * (1 - std::min(lastFrameVel.length() / SLIDING_SPEED, 1.0));
    // `pushing` keeps this call from being sent in each step. A drillbuff of 1 doubles haste: the
    // animation begins after 0.2 seconds and digging after 0.4, with twice the damage.
    if (pushTime * haste > TOUCH_SECONDS && !pushing)
        synchronizer->networkRpc(remote(this, &Tarrow2::playBallDrillAnim, tile->type), true);
    if (pushTime * haste > DIG_SECONDS)
        grinding.add(*tile, globalPosition() - tile->globalPosition(), directDamage(*tile) * haste * dt, dt,
                     teamId, techId);
}

// The damage is a share of the tile's health, so that digging takes equally long in all depths. Hard rock
// takes longer, and soft rock takes less time. Rules that make all rock or iron tougher slow it down, too.
double Tarrow2::directDamage(const Tile& tile) const {
    constexpr double USUAL_IRON_HEALTH = 15, USUAL_ROCK_HEALTH = 3;
    double matters = setting(".tarrow2.directmininghardness"), ease = 1;
    // With a directmininghardness of 1, hardness 4 gives 1 - 2/4 = 0.5, hardness 2 leaves 1, and
    // hardness 0 gives 1 + 2/2 = 2.
    if (tile.hardness >= 3) ease -= (tile.hardness - 2) * matters / 4;
    if (tile.hardness <= 1) ease += (2 - tile.hardness) * matters / 2;
    // Additional health up to 15 changes nothing; 30 halves the damage.
    if (tile.type == "iron")
        ease *=
            USUAL_IRON_HEALTH / std::max(USUAL_IRON_HEALTH, Data->ofOr("map.ironAdditionalHealth", 0).real());
    ease *= USUAL_ROCK_HEALTH / std::max(Data->real("map.tileBaseHealth"), 1.0);
    // A high directmininghardness can make ease negative for hard rock; the lower bound keeps the
    // damage from becoming negative, too.
    return tile.maxHealth * setting(".tarrow2.directminingdamage") * std::max(ease, 0.0);
}
