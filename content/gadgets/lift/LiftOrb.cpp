/*
 * Moves one orb through its round and hangs drops on it. Every peer advances the orb by after()
 * and moveTo(), so it keeps moving between updates, and set() corrects it when a record from the
 * host arrives. Only the host catches drops, pulls them and decides when they are let go. The
 * other peers follow by comparing their loads with the record, so attach() and release() run
 * everywhere. Changes of state pass through go(), after which moveTo() tells the lift to send the
 * news. Loops that may release a load walk a copy of carry, because release() erases from it.
 */
#include "content/gadgets/lift/LiftOrb.h"
#include "content/drop/Drop.h"
#include "content/gadgets/lift/Lift.h"
#include "content/map/drops/Drops.h"
#include "content/shared/CarryInfluence.h"
#include "content/tarrow/carryline/CarryLine.h"
#include "content/tarrow/carryline/CarrylineBreak.h"
#include "engine/physics/Area.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(LiftOrb, c) {}

namespace {
constexpr double MOST_LINE_LENGTH = 50, TURN_SECONDS = 1;
// An orb flies at 30% of its speed at either end and reaches full speed 24 pixels away from it.
constexpr double SLOW_SHARE = 0.3, SLOW_DISTANCE = 24;
constexpr double FIRST_LOAD_PULL = 0.15, NEXT_LOAD_PULL_FACTOR = 0.6, SLACK_LENGTH = 12, TAUT_LENGTH = 7.5,
                 CERTAIN_JERK_LENGTH = 40, STRONGEST_JERK_FACTOR = 10;
constexpr double SAME_PLACE_DISTANCE = 3;
// Loads fly from an orb to the shredder at a lower speed, so that they don't shoot past it.
constexpr double ARRIVAL_SPEED_SHARE = 0.25;
constexpr double SHAFT_HALF_WIDTH = 5;
constexpr double HIDDEN_LIGHT = 0.3, SUNK_LIGHT = 0.5;
constexpr int IN_FRONT = 1, BEHIND = -1;
} // namespace

void LiftOrb::Record::keep(SaveRecord& save) {
    save("uid", uid)("position", y)("state", state, State::TURNING_UP)("turning", turning)("loads", loads);
}

// An orb must be placed under a Lift: the callers use the result without checking it for null.
Lift* LiftOrb::lift() const { return ancestor<Lift>(); }
std::string LiftOrb::carryingTeam() const { return lift()->teamId; }

void LiftOrb::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    carryArea = child<Area>("CarryArea");
}
void LiftOrb::onReady() {
    Style->init(this);
    child<Sound>("Ambience")->startSound();
    setOpacity(0);
    tween().to(this, "opacity", 1, 0.5);
}

// ---- updates from the host ----

LiftOrb::Record LiftOrb::record() const {
    Record record{place(), uid};
    // Loads that no longer exist leave empty weak pointers, which have no id to send.
    for (auto& load : carry)
        if (load) record.loads.push_back(load->UID);
    return record;
}
// Takes the state that the host sent some steps ago, and adds the orb's motion since then.
void LiftOrb::set(const Record& record, bool isNew, int stepsAgo) {
    Place now = record;
    // Replays the missed steps with the same rule as move(). A waiting orb stays waiting in this,
    // because setting off depends on the other orbs.
    for (int step = 0; step < stepsAgo; ++step) now = after(STEP, now);
    // The shorter way round, positive if the orb here is ahead. In a round of 600, ways of 10 here
    // and 590 on the host give 20, not -580.
    double ahead = std::remainder(wayOf(place()) - wayOf(now), round());
    // This peer may have let the orb start while the record still shows it waiting. Its lead is
    // accepted if it could have arisen since then: with speed 60 and half a second, less than 3 +
    // 30 = 33 pixels.
    bool hasSetOff = now.state == State::WAITING_UPWARDS && state == State::UPWARDS &&
                     ahead < SAME_PLACE_DISTANCE + speed() * stepsAgo * STEP;
    // Differences of up to 3 pixels are left alone, so that the orb doesn't twitch with every
    // update.
    if (isNew || (std::abs(ahead) > SAME_PLACE_DISTANCE && !hasSetOff)) moveTo(now);
    for (auto& load : std::vector(carry))
        if (load && std::ranges::find(record.loads, load->UID) == record.loads.end()) release(load);
    // A drop that this peer doesn't know is passed over. It gets another chance with the next
    // record that names it.
    for (int load : record.loads)
        if (auto drop = Level->drops->getDrop(load); drop && !drop->isCarriedBy(this)) attach(drop);
}

// ---- its way ----

double LiftOrb::speed() const { return Data->ofOr(lift()->teamId, ".lift.speed", 0).real(); }

// Length of the orb's whole round in pixels. The turn at each end counts as the distance that the orb would
// fly in that time.
double LiftOrb::round() const {
    // With bottom 200 and speed 40, the round is 2 * (260 + 40) = 600. The minimum of 1 keeps it
    // usable as a divisor in set().
    return std::max(1.0, 2 * (lift()->bottom() - Lift::TOP + speed() * TURN_SECONDS));
}
// How many pixels of its round the orb has behind it.
double LiftOrb::wayOf(const Place& place) const {
    // The same numbers give height 260 and turn 40. At y 100 an orb has 100 behind it on its way
    // up and 460 on its way down. Turning at the bottom with 0.25 seconds left, it has 520 + 40 +
    // 30 = 590.
    double top = Lift::TOP, height = lift()->bottom() - top, turn = speed() * TURN_SECONDS;
    double turned = turn - speed() * place.turning;
    switch (place.state) {
    case State::WAITING_UPWARDS: return 0;
    case State::UPWARDS: return top + height - place.y;
    case State::TURNING_DOWN: return height + turned;
    case State::DOWNWARDS: return height + turn + place.y - top;
    case State::TURNING_UP: break;
    }
    return 2 * height + turn + turned;
}

void LiftOrb::physicsStep(double dt) {
    // The move comes first: an orb that starts its turn at the top in this step has already let
    // its loads go when pull() runs.
    move(dt);
    if (!Network->isServer()) return;
    if (state == State::UPWARDS) catchDrops();
    pull();
}

LiftOrb::Place LiftOrb::after(double dt, Place place) const {
    double top = Lift::TOP, bottom = lift()->bottom(), y = place.y;
    // 0 at an end, 1 from 24 pixels on. At 12 pixels it is 0.5, so an orb of speed 40 flies at 40
    // * 0.65 = 26. The slow share keeps the orb moving at the ends, where it would otherwise stand
    // still for good.
    double toTheEnd = clamp(std::min(std::abs(bottom - y), std::abs(top - y)) / SLOW_DISTANCE, 0, 1);
    double way = speed() * (SLOW_SHARE + (1 - SLOW_SHARE) * toTheEnd) * dt;
    switch (place.state) {
    case State::WAITING_UPWARDS: return place;
    case State::UPWARDS:
        // The orb first stops exactly at the end, and the turn begins in the step after that. The
        // ends are read anew each time, so the orb follows a shaft that grows.
        if (y <= top) return {State::TURNING_DOWN, top, TURN_SECONDS};
        return {State::UPWARDS, std::max(top, y - way)};
    case State::DOWNWARDS:
        if (y >= bottom) return {State::TURNING_UP, bottom, TURN_SECONDS};
        return {State::DOWNWARDS, std::min(bottom, y + way)};
    case State::TURNING_DOWN:
    case State::TURNING_UP: break;
    }
    if (place.turning > dt) return {place.state, y, place.turning - dt};
    return {place.state == State::TURNING_UP ? State::WAITING_UPWARDS : State::DOWNWARDS, y};
}
void LiftOrb::moveTo(const Place& next) {
    setPosition({0, next.y});
    // Has to be set before go(), which plays the sound of turning if time is left for a turn.
    turning = next.turning;
    if (next.state == state) return;
    go(next.state);
    // Reached only when the state has changed, and after go(), so the update no longer names loads
    // that were let go at the top.
    lift()->changed();
}

void LiftOrb::move(double dt) {
    moveTo(after(dt, place()));
    if (state == State::WAITING_UPWARDS) startIfThereIsRoom();
    glowTowards(isSinking() ? 0 : 1, dt);
}

void LiftOrb::startIfThereIsRoom() {
    // Without a rising orb this stays huge, and the orb starts at once.
    double nearest = 1e9;
    auto orbs = lift()->orbs();
    for (LiftOrb* orb : orbs)
        if (orb->state == State::UPWARDS)
            nearest = std::min(nearest, std::fabs(double(orb->position().y) - position().y));
    // With four orbs and a round of 600 the ideal gap is 150, and the orb sets off once the
    // nearest rising one is at least 126 away. Orbs that wait together leave one by one, since the
    // first to start is then too near for the others.
    double ideal = round() / double(orbs.size());
    if (nearest >= ideal - SLOW_DISTANCE) moveTo({State::UPWARDS, position().y});
}

void LiftOrb::go(State next) {
    // Must come first: isSinking() below reads the new state.
    state = next;
    if (turning > 0) child<Sound>("TurnSound")->startSound();
    if (next == State::TURNING_DOWN && Network->isServer()) letAllGo();
    sprite->play(isSinking() ? "off" : "on");
    setDrawOrder(isSinking() ? BEHIND : IN_FRONT);
    child<Particles>("Trail")->setEmitting(next == State::UPWARDS);
}

// The orb is bright on its way up, grey on its way down, and darker still behind the rock.
void LiftOrb::glowTowards(double goal, double dt) {
    // Moves by dt without passing the goal, so a full change takes one second.
    glow = goal > glow ? std::min(goal, glow + dt) : std::max(goal, glow - dt);
    bool isHidden = state == State::DOWNWARDS && globalPosition().y > Const::KOLV_CELLAR_ENTRANCE_Y;
    double light = isHidden ? HIDDEN_LIGHT : SUNK_LIGHT + (1 - SUNK_LIGHT) * glow;
    sprite->setTint({light, light, light});
    child<Sound>("Ambience")->setAdditionalVolume(-12 * (1 - glow));
}

// ---- its load, on the host ----

void LiftOrb::catchDrops() {
    // A negative capacity counts as 0; converted directly to an unsigned size it would become
    // huge.
    size_t capacity = size_t(std::max<int64_t>(0, Data->ofOr(lift()->teamId, ".lift.capacity", 0).whole()));
    if (carry.size() >= capacity) return;
    for (Body* body : carryArea->bodies()) {
        auto drop = as<Drop>(body);
        if (!drop || drop->isFrozen() || drop->isCarried() || drop->absorbed || !drop->isIn("drops") ||
            !drop->canFocusCarry(lift()->teamId))
            continue;
        if (auto influence = drop->getCarryInfluence(); influence && influence->isBundled()) continue;
        attach(drop);
        lift()->changed();
        if (carry.size() >= capacity) return;
    }
}

void LiftOrb::pull() {
    // The pull weakens in the order of loading: 0.15, then 0.09, then 0.054. A load that is
    // dropped in this step doesn't use up its share.
    double strength = FIRST_LOAD_PULL;
    for (auto& load : std::vector(carry)) {
        // A line ends when its load is gone, has become independent or is more than 50 pixels
        // away. Empty pointers have no load to release and are only erased.
        if (!load || load->independent ||
            load->globalPosition().distanceTo(globalPosition()) > MOST_LINE_LENGTH) {
            if (load)
                release(load);
            else
                std::erase_if(carry, [](auto& each) { return !each; });
            lift()->changed();
            continue;
        }
        Vec2 way = globalPosition() - load->globalPosition();
        // The first 12 pixels are slack and don't pull. A load 37 pixels straight below leaves 25,
        // and the next line adds 2 * 1.5^4, about 10.1, against its weight, which makes 35.1.
        way = way.normalized() * std::max(0.0, way.length() - SLACK_LENGTH);
        if (way.y < 0) way.y -= float(2 * std::pow(1 + way.length() / MOST_LINE_LENGTH, 4));
        // Both the chance and the strength of a jerk grow with the tension. Those 35.1 pixels give
        // (35.1 - 7.5) / 40 = 0.69: with that chance the impulse is 6.9 times as strong, otherwise
        // it is the plain one.
        double jerk = (way.length() - TAUT_LENGTH) / CERTAIN_JERK_LENGTH;
        double factor = jerk > 0 && Program::current->random.chance(jerk) ? STRONGEST_JERK_FACTOR * jerk : 1;
        load->impulse(way * strength * factor);
        strength *= NEXT_LOAD_PULL_FACTOR;
    }
}

// ---- on every peer ----

void LiftOrb::attach(Carryable* carryable) {
    // There is no check for duplicates here: catchDrops() skips drops that are carried, and set()
    // skips those that this orb already has.
    carryable->addPhysicsOverride({.creator = this, .linearDamp = 2, .angularDamp = 2, .gravityScale = 0.1});
    carryable->setCarriedBy(this);
    carry.emplace_back(carryable);
    if (auto drop = as<Drop>(carryable)) drop->moveToPhysicsBackLayer();
    auto line = makeScene<CarryLine>("content/tarrow/carryline/CarryLine");
    line->connect(this, carryable);
    // The line belongs to the lift, not to the orb. release() looks for it there by its load.
    lift()->child("Lines")->add(line);
    child<Sound>("PickupSound")->startSound();
    GameWorld->incrementRunStat("lift_carried_drops", lift()->teamId);
}

void LiftOrb::letAllGo() {
    for (auto& load : std::vector(carry))
        if (load) release(load);
}
void LiftOrb::dropCarryInternal(Carryable* carryable) { release(carryable); }
void LiftOrb::release(Carryable* carryable) {
    // A load that this orb doesn't carry ends the call here, so a repeated release has no second
    // sound or snap.
    if (std::erase_if(carry, [=](auto& load) { return load.get() == carryable; }) == 0) return;
    carryable->freeCarry(this);
    for (auto& node : lift()->child("Lines")->children())
        if (auto line = as<CarryLine>(node.get()); line && line->load() == carryable) line->free();
    child<Sound>("DropSound")->startSound();
    if (auto snap = makeScene<CarrylineBreak>(content::CARRYLINE_BREAK)) {
        snap->target = carryable->globalPosition();
        snap->setPosition(globalPosition());
        lift()->parent()->add(snap);
    }
    auto drop = as<Drop>(carryable);
    if (!drop) return;
    drop->moveToPhysicsFrontLayer();
    if (drop->independent) { // a load that the shredder draws in passes through other drops
        drop->setVelocity(drop->velocity() * ARRIVAL_SPEED_SHARE);
        return drop->noCollisions();
    }
    // The load may have hung behind the rock: it is put back into the open shaft.
    Vec2 place = drop->globalPosition();
    // With the middle at 100, a drop at 112 is put at 105; its height stays. This happens only
    // below the cellar entrance and on the machine that simulates the drop.
    double middle = lift()->globalPosition().x;
    bool isBelow = place.y > Const::KOLV_CELLAR_ENTRANCE_Y;
    if (drop->isSimulatedHere() && isBelow && std::abs(place.x - middle) > SHAFT_HALF_WIDTH)
        drop->teleport({clamp(place.x, middle - SHAFT_HALF_WIDTH, middle + SHAFT_HALF_WIDTH), place.y});
}
