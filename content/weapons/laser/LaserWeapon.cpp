/*
 * Moves a laser along the path around the cupola and burns what its rays find. In each physics
 * step the weapon first moves, by input on its own peer and toward the received position on the
 * others, then looks once, and uses that one sight for the aim line and the beam. The cannon's
 * animation is part of the control: input counts only after the start animation has finished. init
 * must come first, since physicsStep does nothing without a path probe. The delta data carries
 * position and firing to the other peers.
 */
#include "content/weapons/laser/LaserWeapon.h"
#include "content/kolv/CupolaPath.h"
#include "content/kolv/Foes.h"
#include "content/monster/Monster.h"
#include "content/shared/PathProbe.h"
#include "content/weapons/laser/Laser.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/network/PackedByteStream.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(LaserWeapon, c) {}

namespace {
// The base's wheels turn through FRAME_COUNT frames of its sheet. The first of these is FRAME_SHOOT_START
// while the laser fires, and FRAME_MOVE_START otherwise.
constexpr int FRAME_SHOOT_START = 24, FRAME_MOVE_START = 12, FRAME_COUNT = 3;
constexpr double WHEEL_FRAMES_PER_PATH = 50;
// Pixels; DEPTH_IN_TARGET: how far the beam reaches into its target.
constexpr double LASER_MAX_LENGTH = 600, DEPTH_IN_TARGET = 5;
constexpr double BEND_RATE = 5, STEERING_RATE = 8, LEAST_ACCELERATION = 1.9;
constexpr double LEAST_STEERING = 0.01;
constexpr double STEERING_PER_RADIAN = 4;
constexpr double SPARKS_PER_PIXEL = 75.0 / 300;
constexpr double SPARK_REACH = 8; // pixels; the beam sparks this far on both sides of a shot that it burns
constexpr double LEAST_HEALTH_FOR_BUMP = 5; // on weaker monsters the beam makes no bump sound
// Four bytes for the position and one for the firing flag, as getDeltaData writes them.
constexpr size_t DELTA_DATA_SIZE = 5;

struct Model {
    const char *base, *extension;
    double cannonHeight; // pixels above the base
};
// The row number is the variant, and the sheets and pictures are those that LaserArt draws.
constexpr Model MODELS[LaserWeapon::VARIANTS] = {{"laserbase_small_sheet", "laser_small_bottomextension", 32},
                                                 {"laserbase_small_mid_sheet", "laser_bottomextension", 32},
                                                 {"laserbase_sheet", "laser_bottomextension", 33},
                                                 {"laserbase_midbig_sheet", "laser_big_bottomextension", 33},
                                                 {"laserbase_big_sheet", "laser_big_bottomextension", 34}};
const std::string FOLDER = "content/weapons/laser/";
} // namespace

// ---- parts ----

void LaserWeapon::onBuilt() {
    // The order is a ranking: look() takes the first ray that sees something suitable. The middle
    // ray must stay at index 0, because setHitsProjectiles and look() use it by that index.
    for (auto name :
         {"RayCast2D", "RayCastL1", "RayCastR1", "RayCastR2", "RayCastL2", "RayCastL3", "RayCastR3"})
        rays.push_back(child<RayNode>(name));
    aimLine = child<Line>("AimLine");
    base = child<Sprite>("SpriteBase");
    extension = child<Sprite>("SpriteBack");
    cannon = base->child<AnimatedSprite>("SpriteCannon");
    cannon->finished.connect(this, &LaserWeapon::onCannonFinished);
    moveSound = child<Sound>("MoveSound");
}

void LaserWeapon::init(CupolaPath* cupolaPath) {
    Style->init(this);
    pathProbe = cupolaPath->createPathProbe(this);
    remotePosition = pathProbe->share();
    // Creates a beam at once, so that laser isn't null when the weapon starts firing.
    setLaserVariant(0);
    Data->follow(this, teamId + ".laser.variant", &LaserWeapon::setLaserVariant);
    Data->follow(this, teamId + ".laser.hitprojectiles", &LaserWeapon::setHitsProjectiles);
    Data->follow(this, teamId + ".laser.bend", &LaserWeapon::setBends);
}
void LaserWeapon::remove() {
    // The probe was made by the path, so it is freed separately from this node.
    if (pathProbe) pathProbe->free();
    free();
}

// The upgrade can't be undone: false is ignored.
void LaserWeapon::setHitsProjectiles(bool learned) {
    // Just the middle ray learns to see projectiles; the side rays, which bend the beam, keep
    // looking for what they saw before.
    if (learned) rays[0]->mask |= layerBit(Const::LAYER_MONSTER_PROJECTILES);
}
// As with the projectiles, false changes nothing. With true all rays are on, so the beam can find
// targets beside its middle line.
void LaserWeapon::setBends(bool learned) {
    for (auto ray : rays)
        if (learned) ray->setOff(false);
}

void LaserWeapon::setLaserVariant(int64_t wanted) {
    int next = int(clamp<int64_t>(wanted, 0, VARIANTS - 1));
    if (laser && next == variant) return; // no change: a firing beam goes on
    variant = next;
    if (laser) laser->free();
    laser = makeScene<Laser>(FOLDER + "laser_variations/laser" + std::to_string(variant));
    laser->hide();
    child("LaserStart")->add(laser);
    Style->init(laser);
    if (firing) { // the new beam gets its length in the next step
        laser->start();
        // With 0, burn() sets the length even if nothing is hit. A leftover -1 would mean that the
        // free beam is already set, and the new one would stay without a length.
        hitState = 0;
    }

    const Model& model = MODELS[variant];
    base->setFrames(Sheet::load(FOLDER + model.base));
    extension->setTexture(Texture::load(FOLDER + model.extension));
    cannon->setPosition({0, -model.cannonHeight});
    // Keeps the state and changes the number: "shoot_0" becomes "shoot_2" for variant 2.
    const std::string& state = cannon->animation();
    cannon->restart(state.substr(0, state.find('_') + 1) + std::to_string(variant));
}

// Pass the underscore too: "stop_" doesn't match "stopped_0", but "stop" would match both.
bool LaserWeapon::isPlaying(std::string_view state) const { return cannon->animation().starts_with(state); }
void LaserWeapon::play(std::string_view state) { cannon->play(std::string(state) + std::to_string(variant)); }

// ---- battle ----

void LaserWeapon::start() {
    started = true;
    aimLine->setVisible(bool(value(".laser.aimline")));
    cannon->restart("start_" + std::to_string(variant));
    wheels = FRAME_MOVE_START;
}
void LaserWeapon::onCannonFinished() {
    // Other animations that play once, such as "stop_", end here as well and must not open the
    // input.
    if (!isPlaying("start_")) return;
    play(firing ? "shoot_" : "idle_"); // on a peer that has just joined, the laser may already fire
    inputReady = true;
}

void LaserWeapon::stop() {
    started = inputReady = false;
    move = {};
    play(isPlaying("shoot_") ? "stopped_" : "stop_");
    stopFiring();
    // Has to follow stopFiring, which may show the line again.
    aimLine->hide();
    wheels = FRAME_MOVE_START;
    moveSound->stopIfPlaying();
}

void LaserWeapon::inputs(Vec2 moveValue, double fireValue, double, Vec2 mouseGlobal) {
    if (!inputReady || !isMine()) return;
    if (!steerToPointer(mouseGlobal, *this, STEERING_PER_RADIAN, currentSpeed))
        move.x = inverse ? -moveValue.x : moveValue.x;
    if (fireValue > 0) return startFiring();
    stopFiring();
    play("idle_");
}

void LaserWeapon::startFiring() {
    if (firing) return;
    // The beam has no length yet, so it stays hidden until burn() has had a step to set its end;
    // physicsStep shows it one step later.
    firing = skipFrame = true;
    laser->hide();
    laser->start();
    laser->setEndpoint({});
    laser->stopHitEffect();
    play("shoot_");
}
void LaserWeapon::stopFiring() {
    if (!firing) return;
    firing = false;
    hitState = 0;
    laser->stop();
    // The endpoint is still that of the last step, so the sparks fill just the stretch where the
    // beam was.
    scatterBeam(0, laser->endpoint().length(), SPARKS_PER_PIXEL); // the beam breaks up into sparks
    aimLine->setVisible(bool(value(".laser.aimline")));
}

void LaserWeapon::scatterBeam(double from, double to, double density) {
    // From 0 to 300 at the normal density this gives 75 sparks, centred 150 pixels up and reaching
    // 150 to either side. A stretch that rounds to no sparks creates no node.
    int count = roundHalfAway(density * (to - from));
    if (count <= 0) return;
    auto sparks = makeScene<Particles>(FOLDER + "RayParticles");
    sparks->amount = count;
    sparks->settings.own().extents.y = float((to - from) / 2);
    sparks->settings.own().centre = Vec2::UP * ((from + to) / 2);
    sparks->setRotation(laser->rotation());
    sparks->finished.connect(sparks, [sparks] { sparks->free(); });
    add(sparks);
    Style->init(sparks);
}

// ---- each step ----

void LaserWeapon::physicsStep(double dt) {
    if (!pathProbe) return;
    double way = isMine() ? drive(dt) : follow();
    Sight sight = look();
    if (inputReady && value(".laser.aimline")) aim(sight);
    if (firing) burn(sight, dt);
    rollWheels(way);
    // The exchange stands first so that the flag is cleared even in a step in which the laser no
    // longer fires.
    if (!std::exchange(skipFrame, false) && firing) laser->show();
}

double LaserWeapon::drive(double dt) {
    if (!inputReady) return 0;
    if (std::fabs(move.x) <= LEAST_STEERING) {
        currentSpeed = acceleration = 0;
        moveSound->stopIfPlaying();
        return 0;
    }
    moveSound->startIfNotPlaying();
    double topSpeed = value(".laser.movespeed").real() * value(".laser.movespeedmod").real();
    double goal = topSpeed * move.x * (firing ? value(".laser.movespeedwhilefiring").real() : 1);
    // The acceleration. Fast lasers start more gently, but an upgrade never makes a short way take longer.
    double eagerness = std::max(10 - 13 * topSpeed, LEAST_ACCELERATION / std::max(topSpeed, 0.1));
    // At a top speed of 0.8 the first term is negative, so 1.9 / 0.8 = 2.4 per second counts, and
    // full acceleration takes about 0.42 s. The lower bound of 0.1 avoids a division by zero.
    acceleration = clamp(acceleration + eagerness * dt, 0, 1);
    // A gamepad reaches the goal at once, as the stick already sets the speed in degrees.
    // Otherwise, at 60 steps a second and full acceleration, each step closes about 13% of the
    // gap.
    currentSpeed +=
        (goal - currentSpeed) * (Options->useGamepad(deviceId) ? 1 : dt * STEERING_RATE * acceleration);
    moveSound->setPitch(0.45 + std::fabs(currentSpeed) * 0.5);
    double way = pathProbe->moveBy(currentSpeed * dt);
    // Keeps the stored position level with the real one, so that follow() would have nothing to
    // catch up with.
    remotePosition = pathProbe->share();
    return way;
}
double LaserWeapon::follow() {
    if (nearly(remotePosition, pathProbe->share())) {
        currentSpeed = acceleration = 0;
        moveSound->stopIfPlaying();
        return 0;
    }
    moveSound->startIfNotPlaying();
    return pathProbe->moveTo(remotePosition);
}

LaserWeapon::Sight LaserWeapon::look() const {
    for (auto ray : rays) {
        Collider* seen = ray->object();
        // Skips monsters that aren't foes of this team, so a ray further down the list can still
        // find a target. Other colliders count as seen.
        if (!seen || (seen->isIn("monster") && !foeOf(teamId, seen))) continue;
        // Angles start at the right while the beam points up, hence the quarter turn: a target
        // straight above gives -PI/2 + PI/2 = 0. The end stays unrotated, with the bend beside it;
        // at distance 100 it lies 105 pixels up.
        double towards = rays[0]->globalPosition().angleToPoint(ray->point());
        double distance = globalPosition().distanceTo(ray->point());
        return {ray->object(), wrapAngle(towards - globalRotation() + PI / 2),
                Vec2::UP * (distance + DEPTH_IN_TARGET)};
    }
    return {nullptr, 0, Vec2::UP * LASER_MAX_LENGTH};
}

void LaserWeapon::aim(const Sight& sight) {
    aimLine->setVisible(!firing);
    aimLine->points[1] = sight.end.rotated(sight.bend);
    if (auto monster = as<Monster>(sight.target)) monster->aim();
}

// hitState is 1 after a step with a foe, 0 after the first step without a target, and -1 once the
// beam is back at its full, straight length. That last change is then made once and not in every
// step.
void LaserWeapon::burn(const Sight& sight, double dt) {
    if (auto monster = foeOf(teamId, sight.target)) {
        // The rotation eases toward the target, by about a twelfth of the difference per step at
        // 60 steps a second, while the length follows at once.
        laser->setRotation(laser->rotation() + (sight.bend - laser->rotation()) * dt * BEND_RATE);
        laser->setEndpoint(sight.end);
        auto known = as<Monster>(sight.target);
        laser->startHitEffect(!known || known->currentHealth >= LEAST_HEALTH_FOR_BUMP);
        hitState = 1;
        // The damage is dealt in portions of a sixtieth: 30 per second become 0.5 per step.
        double perSecond = value(".laser.dps").real() * value(".laser.dpsmod").real();
        hitMonster(monster, "laser", perSecond / 60, value(".laser.stun").real());
    } else if (sight.target) {
        auto shot = sight.target->isIn("projectile") ? as<Attacker>(sight.target) : nullptr;
        if (!shot || !value(".laser.hitprojectiles")) return;
        shot->kolvAbsorbsDamage();
        // The sparks cover 16 pixels around the hit at one per pixel, so 16 of them.
        double place = sight.end.length();
        scatterBeam(place - SPARK_REACH, place + SPARK_REACH, 4 * SPARKS_PER_PIXEL);
    } else if (hitState > 0)
        --hitState; // keeps the beam for one more step, so that it doesn't flicker between two monsters
    else if (hitState == 0) {
        hitState = -1;
        laser->setRotation(0);
        laser->setEndpoint(sight.end);
        laser->stopHitEffect();
    }
}

// Shows the turning wheels with three frames, and three others while it fires.
void LaserWeapon::rollWheels(double way) {
    if (isPlaying("shoot_") || isPlaying("idle_")) {
        double first = isPlaying("shoot_") ? FRAME_SHOOT_START : FRAME_MOVE_START;
        // Changing the set keeps the wheels' position: 13 is wrapped into 24 to 27 and becomes 25,
        // the same picture with glowing slits. In the other animations the wheels stand still.
        wheels = wrap(wheels + way * WHEEL_FRAMES_PER_PATH, first, first + FRAME_COUNT);
    }
    base->setFrame(int(wheels));
}

// ---- for the other peers ----

Bytes LaserWeapon::getDeltaData() {
    PackedByteStream out;
    // Without a probe, the last known position is sent.
    out.encodeFloat(pathProbe ? pathProbe->share() : remotePosition);
    out.encodeU8(firing);
    return out.data;
}
void LaserWeapon::setDeltaData(const Bytes& data) {
    if (data.size() != DELTA_DATA_SIZE) return;
    auto in = PackedByteStream::fromBytes(data);
    double position = in.decodeFloat();
    bool fires = in.decodeU8() != 0;
    if (!(position >= 0 && position <= 1)) return; // this also refuses invalid numbers
    // Just stored here; follow() moves the weapon there in the next physics step.
    remotePosition = position;
    // The firing methods run on a change alone, so repeated data doesn't restart the beam or its
    // sounds.
    if (fires == firing) return;
    if (fires) return startFiring();
    stopFiring();
    play("idle_");
}
