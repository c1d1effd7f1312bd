/*
 * Carries out a drone's errands and reports through signals when a step is done, while the next
 * errand comes in through take(). The errand's state decides what physicsStep() runs: followPath()
 * covers the path and reach() the last stretch to the exact spot, both by way of move(), which
 * also picks the animation. While flying, the drone doesn't advance the state itself, so it
 * repeats the step and its signal until a new errand arrives.
 */
#include "content/gadgets/droneyard/TransportDrone.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/shared/Lender.h"
#include "engine/math/Random.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(TransportDrone, c) { c.field("retrieveSpeedMod", &TransportDrone::retrieveSpeedMod); }

namespace {
constexpr double POINT_REACHED_DISTANCE = 6, SPOT_REACHED_DISTANCE = 1;
constexpr double LOST_DISTANCE = 48; // if a lump is farther from the end of the path, the drone gives it up
constexpr double RETRY_SECONDS = 0.5;
// Limits the speed near the goal, so that the drone doesn't shoot past it.
constexpr double MOST_SPEED_PER_PIXEL = 8;
constexpr double TURNING_PER_SECOND = 10;
} // namespace

// After loading, drop ids and paths are no longer valid, so the drone asks for a new task.
void Errand::keep(SaveRecord& save) {
    save("UID", UID)("state", state, RETRIEVE)("position", position)("cooldown", cooldown);
    save("baseSpeed", baseSpeed)("carriedResources", cargo)("deliveredResources", deliveredResources);
    save.forPeers(velocity).forPeers(targettedDrop).forPeers(currentPath).forPeers(targetSpot);
    // A loaded drone goes on by asking for a way home and an empty one by resting, whereas a peer
    // keeps the state that it received.
    if (save.isReading() && !save.isForPeers()) state = cargo.empty() ? WAIT : WAIT_FOR_PATH_HOME;
}

void TransportDrone::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    claw = child<AnimatedSprite>("Claw");
    cargo = child<Node2D>("Cargo");
    movement = child<Sound>("MovementSound");
}
void TransportDrone::onReady() {
    join(teamId + "-transport_drones"), join("lostL");
    // Seeding with the UID gives each peer the same factor without sending it, so the errand has
    // to be set before this runs.
    speedMod = Random(uint64_t(errand.UID)).real(0.9, 1.1);
    showCargo();
    Style->init(this);
}

// ---- errands from the host ----

void TransportDrone::take(const Errand& next) {
    bool wasLoaded = isLoaded();
    errand = next;
    setPosition(errand.position);
    // The path in a new errand begins with the points still ahead, see now().
    currentPathIndex = 0;
    // Outside the tree it only takes over the data; onReady() shows the cargo later.
    if (!isInTree()) return;
    showCargo();
    // Only the change from empty to loaded counts as a pickup.
    if (wasLoaded || !isLoaded()) return;
    child<Sound>("PickupSound")->startSound();
    // Wakes lumps that lay on the cargo, so that they fall.
    auto call = makeScene<Node2D>("content/map/tile/RigidBodyWakeupCall");
    call->setPosition(position());
    parent()->add(call);
}

Errand TransportDrone::now() const {
    Errand next = errand;
    next.position = position();
    auto& path = next.currentPath;
    // Cuts off the points already passed, as take() starts again at index 0. With 5 points and an
    // index of 2, the last 3 remain.
    path.erase(path.begin(), path.begin() + long(std::min(currentPathIndex, path.size())));
    return next;
}

bool TransportDrone::canTransport(const Carryable* drop) {
    if (!drop || drop->isDying() || drop->deactivated || drop->independent || drop->hasCarryInfluence())
        return false;
    // A drop without carriers passes, and expired entries are ignored. Otherwise each carrier has
    // to be a lender that lets go of this drop.
    return std::ranges::all_of(drop->carriedBy, [drop](auto& carrier) {
        auto lender = as<Lender>(carrier.get());
        return !carrier || (lender && lender->canDroneDetachCarryable(drop));
    });
}

// ---- steps of an errand ----

void TransportDrone::physicsStep(double dt) {
    if (errand.cooldown > 0) {
        errand.cooldown -= dt;
        return;
    }
    bool flies = errand.state == Errand::PICKUP || errand.state == Errand::RETRIEVE;
    flies ? movement->startIfNotPlaying() : movement->stopIfPlaying();
    switch (errand.state) {
    case Errand::WAIT: return rest(dt);
    case Errand::PICKUP: return approachDrop(dt);
    case Errand::WAIT_FOR_PATH_HOME:
        showWay({});
        // Set before the signal, so that it can't overwrite the cooldown of an errand that a
        // listener hands over at once.
        errand.cooldown = RETRY_SECONDS;
        return requestPathHome();
    case Errand::RETRIEVE:
        // The order matters: reach() may steer only after followPath() is through, or the drone
        // would move twice in a step.
        if (followPath(dt) && reach(errand.targetSpot, errand.baseSpeed * speedMod, dt)) dropRetrieved();
    }
}

void TransportDrone::rest(double dt) {
    // Below this height it idles where it is; above, it flies straight to its berth and idles once
    // there.
    if (position().y > Const::KOLV_CUPOLA_ENTRANCE_Y || reach(berth, errand.baseSpeed / 2, dt)) showWay({});
}

void TransportDrone::approachDrop(double dt) {
    Carryable* drop = Level->drops->getDrop(errand.targettedDrop);
    // Checked anew in each step, since the drop can vanish or find another carrier during the
    // flight.
    if (!canTransport(drop)) return stoppedTargetingDrop();
    if (!followPath(dt)) return;
    // The cargo should meet the drop, not the drone's own origin, hence the offset.
    Vec2 hanging = drop->globalPosition() - cargo->position();
    if (position().distanceTo(hanging) >= LOST_DISTANCE)
        stoppedTargetingDrop();
    else if (reach(hanging, errand.baseSpeed / 2 * speedMod, dt))
        dropPickedUp();
}

// ---- flying ----

// Flies to the middle of each stretch of the path, which cuts corners. Returns true at the end of the path.
bool TransportDrone::followPath(double dt) {
    auto& path = errand.currentPath;
    // For the points (0, 0), (16, 0) and (16, 16) it heads for (8, 0) and then (16, 8), without
    // touching the corner. A path with fewer than two points is finished at once. The last point
    // isn't approached here; that is left to reach().
    for (; currentPathIndex + 1 < path.size(); ++currentPathIndex) {
        Vec2 way = (path[currentPathIndex] + path[currentPathIndex + 1]) / 2 - position();
        if (way.length() >= POINT_REACHED_DISTANCE) return move(way, errand.baseSpeed, dt), false;
    }
    return true;
}
bool TransportDrone::reach(Vec2 spot, double speed, double dt) {
    Vec2 way = spot - position();
    if (way.length() < SPOT_REACHED_DISTANCE) return true;
    // At a speed of 50 the limit takes hold within 6.25 pixels; 2 pixels from the spot it allows
    // 16 pixels a second.
    move(way, std::min(speed, way.length() * MOST_SPEED_PER_PIXEL), dt);
    return false;
}

void TransportDrone::move(Vec2 way, double speed, double dt) {
    if (isLoaded()) speed *= retrieveSpeedMod;
    sprite->setSpeed(0.5 + speedMod * speed / 100);
    // Turns the velocity gradually: at 60 steps a second, each step closes a sixth of the gap to
    // the wanted velocity.
    errand.velocity = errand.velocity.lerp(way.normalized() * speed, TURNING_PER_SECOND * dt);
    setPosition(position() + errand.velocity * dt);
    showWay(way.normalized());
}

void TransportDrone::showWay(Vec2 way) {
    if (way == Vec2()) {
        verticalBias = -0.1, horizontalBias = 0;
        sprite->setSpeed(speedMod);
        return play("idle");
    }
    // The biases favour the kind of picture shown last. A way of (0.7, 0.71) stays upright if it
    // was upright (0.91 > 0.7), and stays sideways if it was sideways (0.61 < 0.9).
    bool upright = std::abs(way.y) + verticalBias > std::abs(way.x) + horizontalBias;
    verticalBias = upright ? 0.2 : -0.1, horizontalBias = upright ? 0 : 0.2;
    play(upright ? way.y < 0 ? "up" : "down" : way.x < 0 ? "left" : "right");
}
void TransportDrone::play(std::string_view way) {
    sprite->ensure(way);
    claw->ensure(isLoaded() ? "closed" : "open");
}

void TransportDrone::showCargo() {
    // Radius of the cargo's picture, and the angle between two pieces in it.
    constexpr double HEAP_RADIUS = 5, TURN_RADIANS = 2.4;
    while (!cargo->children().empty()) cargo->children().front()->freeNow();
    for (size_t i = 0, count = errand.cargo.size(); i < count; ++i) {
        auto piece = make<Sprite>();
        piece->setTexture(Texture::load("content/gadgets/droneyard/" + errand.cargo[i]));
        // The root spreads the pieces evenly over the disc: four pieces lie 0, 2.5, 3.5 and 4.3
        // pixels from the middle.
        piece->setPosition(Vec2::fromAngle(TURN_RADIANS * double(i)) * HEAP_RADIUS *
                           std::sqrt(double(i) / double(count)));
        cargo->add(piece);
        Style->init(piece);
    }
    claw->ensure(isLoaded() ? "closed" : "open");
}
