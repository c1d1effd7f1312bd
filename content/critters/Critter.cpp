/*
 * Runs the life of each critter from its seeded start to its end. Nothing moves until init has
 * seeded dice, drawn the lifetime and called begin. After that each physics step counts the
 * lifetime down and hands over to the subclass's live, until the critter leaves or is freed.
 * Chance comes only from dice, which is seeded with UID, so one more or one fewer draw changes
 * every later choice of that critter.
 */
#include "content/critters/Critter.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "engine/core/ClassInfo.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include <cmath>

REGISTER(Critter, c) { c.field("shyness", &Critter::shyness).field("lifetimes", &Critter::lifetimes); }
REGISTER(CaveCritterEyes, c) {}
REGISTER(CaveWorm, c) {}
REGISTER(Roach, c) {}
REGISTER(Shroomer, c) {}

namespace {
constexpr double TURN = 2 * PI, FADE_SECONDS = 0.5;
Vec2 turned(Vec2 way, double by) { return way.rotated(by); }
} // namespace

// ---- behaviour common to all critters ----

void Critter::onBuilt() { body = descendant<AnimatedSprite>("Sprite"); }

// UID, and for a roach dropId, must be set before this call. begin comes last because it already
// draws from dice, and may free the critter at once.
void Critter::init() {
    dice.setSeed(uint64_t(UID));
    left = dice.real(lifetimes.x, lifetimes.y);
    begun = true;
    if (body)
        body->finished.connect(this, [this] {
            if (leaving && body->animation() == "disappear") free();
        });
    begin();
}

void Critter::physicsStep(double dt) {
    if (!begun || leaving || isDying()) return;
    // timeUp is called once, as later steps fail the first test. A lifetime of 0 or less never
    // runs out.
    if (left > 0 && (left -= dt) <= 0) timeUp();
    // Asked again because timeUp may just have ended the critter.
    if (!leaving && !isDying()) live(dt);
}

void Critter::leave() {
    // Several causes can call this; only the first one plays the sound and starts the ending.
    if (std::exchange(leaving, true)) return;
    sound("Despawn");
    if (body && body->hasAnimation("disappear") && body->animation() != "hidden" &&
        body->animation() != "twinkle")
        play("disappear");
    else // critters that hide, or have no animation "disappear", fade out
        tween().to(this, "opacity", 0, FADE_SECONDS).call([this] { free(); });
}

void Critter::play(std::string_view animation, double speed) {
    body->setSpeed(speed);
    body->play(animation);
}
void Critter::sound(std::string_view name) {
    if (auto found = descendant<Sound>(name)) found->startSound();
}
bool Critter::isTarrowWithin(double distance) const {
    return std::ranges::any_of(Tarrows->getAll(), [&](Tarrow* tarrow) {
        return tarrow->globalPosition().distanceTo(place()) < distance;
    });
}
// Turns false when the tile is gone, which is how eyes and worms notice that their rock was
// removed.
bool Critter::hasTile() const { return Level->map && Level->map->getTile(cell); }

// ---- eyes ----

void CaveCritterEyes::begin() {
    hide();
    // The random delay keeps several pairs of eyes that are created together from opening at the
    // same moment.
    after(dice.real(), [this] { show(); });
}
void CaveCritterEyes::live(double) {
    if (isDisturbed() || !hasTile()) free();
}

// ---- worm ----

void CaveWorm::begin() {
    play("appear");
    sound("Spawn");
    body->finished.connect(this, [this] {
        // The handler also runs after "disappear", and must not bring the worm back to "idle"
        // then.
        if (body->animation() != "appear") return;
        play("idle");
        body->setFrame(dice.whole(0, 7)); // a random start, so that worms side by side don't sway in step
    });
}
void CaveWorm::live(double) {
    if (isDisturbed() || !hasTile()) leave();
}

// ---- roach ----

namespace {
constexpr double SEARCH_SPEED = 10, SCATTER_SPEED = 50, NEAR_DISTANCE = 5;
} // namespace

void Roach::begin() {
    target = Level->drops ? Level->drops->getDrop(dropId) : nullptr;
    // The drop may be gone before the roach starts.
    if (!target) return free();
    // This is the spot to which the roach runs back, so its position must be final by now.
    startingPosition = position();
    targetOrigin = target->globalPosition();
    lookForTarget();
    setScale({0.1, 0.1});
    tween().to(this, "scale", Vec2::ONE, 0.5).ease(Easing::Cubic);
    changeState(SEARCH);
}

// Picks a point up to 5 pixels from the drop. live does so in each step, so the goal jitters and
// the roach roams around the drop.
void Roach::lookForTarget() {
    double far = dice.real(0, NEAR_DISTANCE);
    double angle = dice.real(0, TURN);
    targetPosition = targetOrigin + Vec2(far, 0).rotated(angle);
}

void Roach::changeState(State next) {
    if (dice.chance(0.3)) sound("Nibble");
    state = next;
    play(next == EAT ? "eat" : "crawl", next == SCATTER ? 3 : 1);
}

void Roach::walk(Vec2 way, double speed, double dt) {
    direction = way;
    setPosition(position() + way.normalized() * speed * dt);
    setRotation(way.angle());
}

void Roach::live(double dt) {
    if (state == DIEING) return;
    Vec2 now = target ? target->globalPosition() : targetOrigin;
    // targetOrigin is renewed in each step, so this measures one step's movement. A drop that
    // creeps 0.5 pixels per step is followed; one that jumps 2 pixels counts as taken.
    bool isTaken = !target || now.distanceTo(targetOrigin) > 1;
    targetOrigin = now;
    lookForTarget();
    if (state != SCATTER && isTaken) changeState(SCATTER);
    // A roach that scatters already isn't scared any more: if its drop was taken first, it goes
    // home at 20 pixels per second instead of 50.
    if (state != SCATTER && isDisturbed()) {
        scared = true;
        changeState(SCATTER);
    }
    Vec2 toTarget = targetPosition - position();
    if (state == SEARCH) {
        walk(turned(toTarget, dice.real(-0.05, 0.05)), SEARCH_SPEED, dt);
        if (position().distanceTo(targetPosition) < NEAR_DISTANCE) changeState(EAT);
    } else if (state == EAT) {
        // Keeps the last direction and adds a small push to a random side, 0.08 pixels long at 60
        // steps per second, so the path curves. Beyond 5 pixels from the goal, the next lines bend
        // it back by a twelfth per step.
        Vec2 way = direction + Vec2(NEAR_DISTANCE, 0).rotated(dice.real(0, 2 * TURN)) * dt;
        if (toTarget.length() > NEAR_DISTANCE)
            way = way + (turned(toTarget, dice.real(-0.1, 0.1)) - way) * (5 * dt);
        walk(way, SEARCH_SPEED / 2, dt);
    } else {
        Vec2 home = startingPosition - position();
        walk(turned(home, dice.real(-0.1, 0.1)), scared ? SCATTER_SPEED : 2 * SEARCH_SPEED, dt);
        if (home.length() < NEAR_DISTANCE) die();
    }
}
// Replaces leave: an old roach runs home and ends there through die.
void Roach::timeUp() {
    if (state != SCATTER && state != DIEING) changeState(SCATTER);
}
void Roach::die() {
    // live returns at once in this state, so the shrinking isn't started a second time.
    state = DIEING;
    tween().to(this, "scale", Vec2::ZERO, 0.2).ease(Easing::Cubic).wait(0.05).call([this] { free(); });
}

// ---- mushroom man ----

namespace {
// The gap between the first two distances stops flicker: a Tarrow 80 pixels away doesn't make a
// walking mushroom hide, but keeps a hidden one down.
constexpr double HIDING_DISTANCE = 57.6, CALM_DISTANCE = 108, WATCHING_DISTANCE = 48; // to the nearest Tarrow
constexpr double EDGE_PROBE_DISTANCE = 3, PROBE_DISTANCES_PER_SECOND = 5, SHORTEST_WALK_SECONDS = 2;
} // namespace

void Shroomer::begin() {
    play("idle");
    // Connected to both signals, so it runs whether an animation ends or loops. While the mushroom
    // is shrunken, each round chooses anew between hidden and twinkling.
    auto ended = [this] {
        auto& animation = body->animation();
        if (isLeaving()) return;
        if (animation == "shrink" || animation == "hidden" || animation == "twinkle") animateShrunken();
        if (animation == "grow") play("idle");
    };
    body->finished.connect(this, ended);
    body->looped.connect(this, ended);
}
void Shroomer::animateShrunken() {
    isTarrowWithin(WATCHING_DISTANCE) ? play("hidden") : play("twinkle", 0.5 + 0.5 * dice.real());
}
void Shroomer::rest() {
    state = IDLE;
    play("idle");
}

void Shroomer::live(double dt) {
    if (!child<RayNode>("GroundDetector")->castNow()) return leave();
    // This comes before the cooldown, so even a resting mushroom reacts at once. Setting the
    // cooldown to 0 cuts its pause short.
    if (state != HIDE && isTarrowWithin(HIDING_DISTANCE)) {
        state = HIDE, cooldown = 0;
        play("shrink");
    }
    if (cooldown > 0) {
        cooldown -= dt;
        return;
    }
    auto edge = child<RayNode>("EdgeDetector"), wall = child<RayNode>("WallDetector");
    switch (state) {
    case HIDE:
        // Looked at about once a second, because of the cooldown set below.
        if (!isTarrowWithin(CALM_DISTANCE)) state = GROW;
        cooldown = 1;
        break;
    case GROW:
        play("grow");
        cooldown = 1;
        state = IDLE;
        break;
    case IDLE:
        cooldown = 1.5 + 3 * dice.real();
        if (dice.chance(0.5)) way = -way;
        // Both probes are turned to the new side before the walk, which starts only after the
        // pause of 1.5 to 4.5 seconds.
        edge->setPosition({EDGE_PROBE_DISTANCE * way, edge->position().y});
        wall->setRotation(way < 0 ? PI : 0);
        state = WALK, walktime = 0;
        break;
    case WALK:
        play(way < 0 ? "walk_left" : "walk_right");
        // Stops where the ground ends ahead or a wall stands. The next rest turns the mushroom
        // around in half of the cases, so it may try the same way again.
        if (!edge->castNow() || wall->castNow()) return rest();
        setPosition(position() + Vec2(EDGE_PROBE_DISTANCE * way * PROBE_DISTANCES_PER_SECOND * dt, 0));
        walktime += dt;
        // After two seconds each step has a chance of one in ten to end the walk, so it lasts
        // about ten steps more on average.
        if (walktime > SHORTEST_WALK_SECONDS && dice.real() > 0.9) rest();
    }
}
