/*
 * Moves a monster in dashes to the hull, lets it hover and sting, and then sends it across to the
 * other side. A `Visit` holds the dashes, used from the back of the list, and the numbers of
 * stings and idle loops. Ends of animations lead from step to step, and decide() picks the next
 * one whenever a hovering loop ends. Only the host draws a crossing and sends it; a client waits
 * in WAIT until remoteSetPhase brings the visit.
 */
#include "content/monster/hornet/Hornet.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Path.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Hornet, c) { MonsterKind::add<Hornet>(12, "hornet", {"fly", 38, 38}); }

namespace {
constexpr size_t DASHES_TO_HULL = 5;
constexpr double STREAK_RADIANS = 0.7; // direction of the streak in the picture of a dash
} // namespace

// ---- arrival ----

double Hornet::drawRest() { return Data->stabilizedRandomFloat(0.6, 1.2, "hornetmove", 3); }
// Leaves the side and the dashes alone; the callers supply those.
void Hornet::Visit::draw() {
    stings = Data->stabilizedRandomInt(3, 5, "hornetattacks", 10);
    loops = Program::current->random.whole(1, 2);
}

Bytes Hornet::getSpawnData(const std::string& variant, const std::string& teamId) {
    Node2D* start = startMark("hornet", variant, teamId);
    if (!start) return {};
    PackedByteStream out;
    out.encodeBool(Utils::getSideBoolFromString(variant));
    out.encodeVector(start->globalPosition());
    // The number of rests isn't sent, so writer and reader both rely on DASHES_TO_HULL. The goals
    // of the dashes aren't sent either: setSpawnData works them out.
    for (size_t i = 0; i < DASHES_TO_HULL; ++i) out.encodeFloat(drawRest());
    Visit drawn;
    drawn.draw();
    out.encodeU8(drawn.stings), out.encodeU8(drawn.loops);
    return out.data;
}
bool Hornet::setSpawnData(PackedByteStream& in) {
    constexpr double MOST_SIDESTEP = 40;
    Record r(in, true);
    Vec2 start;
    bool right = false;
    r.flag(right), r.vector(start);
    visit.side = Utils::getSideStringFromBool(right);
    auto& dashes = visit.dashes;
    dashes.resize(DASHES_TO_HULL);
    for (Dash& dash : dashes) r.real(dash.rest);
    r.byte(visit.stings), r.byte(visit.loops);
    if (!r.ok()) return false;
    // The position must be set before placeBeside, which returns it when there is no Kolv.
    setPosition(start);
    Vec2 way = placeBeside(visit.side, dice) - start, up = Vec2(0, -1).rotated(way.angle());
    for (size_t left = 0; left < DASHES_TO_HULL; ++left) {
        // `left` is the number of dashes still to come after this one. Entry 4 is used first and
        // leads to 0.2 of the way; entry 0 is used last and ends exactly at the goal, without a
        // sidestep.
        double share = 1 - double(left) / DASHES_TO_HULL;
        dashes[left].to =
            start + way * share + (left > 0 ? up * dice.real(-MOST_SIDESTEP, MOST_SIDESTEP) : Vec2());
    }
    return true;
}
// A place beside the Kolv from which the hornet can sting the upper half of the hull.
Vec2 Hornet::placeBeside(const std::string& side, Random& random) const {
    Vec2 reach = child<Node2D>("StingPosition")->position();
    // The stinger points towards the hull: to the left when the hornet is on the right.
    // Subtracting this offset at the end puts the stinger, not the hornet's origin, on the target.
    reach.x = side == "right" ? -std::abs(reach.x) : std::abs(reach.x);
    Kolv* kolv = Level->getKolv(teamId);
    if (!kolv) return position();
    auto& hull = *kolv->getMeleeTarget(side)->curve;
    Vec2 target = hull.at(hull.length() * random.real(0.5, 1));
    // Drawn in statements of their own, because C++ leaves the order open in which the arguments
    // of a call are evaluated.
    int x = 4 - random.whole(0, 7);
    int y = 4 - random.whole(0, 7);
    return target + Vec2(x, y) - reach;
}

void Hornet::init() {
    // Needed after a full sync too: record() carries the noise time but not the seed.
    noise.seed = uint64_t(UID);
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    noiseTime = dice.real(0, 1000);
    face(Utils::getKolvPosition(teamId).x);
    startDash();
}
void Hornet::Visit::record(Record& r) {
    // Serves both directions. When writing, the side passes through the flag unchanged; when
    // reading, the flag replaces it.
    bool right = Utils::getSideBoolFromString(side);
    r.flag(right);
    side = Utils::getSideStringFromBool(right);
    r.list(dashes, [&](Dash& dash) { r.vector(dash.to), r.real(dash.rest); });
    r.byte(stings), r.byte(loops);
}
void Hornet::record(Record& r) {
    Super::record(r);
    visit.record(r), r.choice(phase, WAIT), r.flag(isFresh), r.real(rest), r.real(noiseTime);
    // In these phases the code takes the last entry of `dashes`, which must not be empty.
    if (visit.dashes.empty() && (phase == START_CHANGE_POSITION || phase == CHANGE_POSITION)) r.refuse();
}

// ---- dashes ----

void Hornet::startDash(double restShare) {
    phase = START_CHANGE_POSITION;
    // This is the pause after the dash, as it runs down only in IDLE. decide() heeds it only while
    // further dashes are left.
    rest = restShare * visit.dashes.back().rest;
    animation("change_position_start");
}
// Starts the next dash. The hornet draws back a little before it shoots forward.
void Hornet::dash() {
    constexpr double DRAW_BACK_SHARE = 0.1, DASH_SPEED_FACTOR = 1 / 0.3;
    phase = CHANGE_POSITION;
    // Permits one attack after each arrival; decide() clears it again.
    isFresh = true;
    Vec2 way = visit.dashes.back().to - position();
    // The path begins a tenth of the way behind the hornet. For a way of 100 pixels it is 110
    // long, and the speed is raised by the same factor, so drawing back costs no extra time.
    flight = Flight(Curve({{position() - way * DRAW_BACK_SHARE}, {visit.dashes.back().to}}),
                    Data->real(techId, ".speed") * DASH_SPEED_FACTOR * (1 + DRAW_BACK_SHARE), Easing::Sine,
                    Way::Out);
    animation("change_position_loop");
    playSound("StepSound");
    setFlip(visit.side == "right");
    // Turns the streak into the direction of flight. A mirrored picture has its streak at PI -
    // 0.7, so a dash straight to the left needs a rotation of 0.7, and one to the right -0.7.
    sprite->setRotation(way.angle() - (sprite->flipX ? PI - STREAK_RADIANS : STREAK_RADIANS));
}
void Hornet::endDash() {
    phase = END_CHANGE_POSITION;
    sprite->setRotation(0);
    animation("change_position_end");
    // The goal is dropped only on arrival, so that a dash broken off by a stun can be started
    // again.
    visit.dashes.pop_back();
}

void Hornet::subProcess(double dt) {
    hover(dt);
    if (phase == IDLE) rest -= dt;
    if (phase == CHANGE_POSITION && flyOn(dt)) endDash();
}
void Hornet::hover(double dt) {
    constexpr double HOVERING_PACE = 6, HOVERING_WIDTH = 3, EASING_PER_SECOND = 5;
    // Only the sprite sways, so the node's position stays exact for the dashes. In other phases
    // the goal is zero and the sprite glides back to its place.
    Vec2 goal;
    if (phase == IDLE || phase == WAIT) {
        noiseTime += HOVERING_PACE * dt;
        goal = Vec2(noise.at(noiseTime), std::sin(noiseTime)) * HOVERING_WIDTH;
    }
    sprite->setPosition(sprite->position().lerp(goal, EASING_PER_SECOND * dt));
}

// ---- phases ----

void Hornet::animationEnded() {
    auto name = sprite->animation();
    if (leaving) return;
    if (name == "change_position_start")
        dash();
    else if (name == "fly" && phase == IDLE)
        decide();
    else if (name.starts_with("sting") && visit.stings > 0)
        sting();
    else if (name == "change_position_end" || name.starts_with("sting")) {
        phase = IDLE;
        animation("fly");
    }
}
// Uses up the dashes first, then the idle loops, then the one attack, and finally crosses. With
// two loops, the third call after the last dash attacks.
void Hornet::decide() {
    if (!visit.dashes.empty()) {
        if (rest <= 0) startDash();
    } else if (visit.loops > 0)
        --visit.loops;
    else if (isFresh) {
        isFresh = false;
        phase = ATTACK;
        playSound("PrepareSound");
        sting();
    } else
        cross();
}
void Hornet::cross() {
    if (Network->isClient()) {
        phase = WAIT;
        return;
    }
    visit.side = Utils::getOtherSide(visit.side);
    // Placed with the host's random numbers, as the finished point itself is sent.
    visit.dashes = {{placeBeside(visit.side, Program::current->random), drawRest()}};
    visit.draw();
    PackedByteStream out;
    Record r(out, false);
    visit.record(r);
    startDash(0.2);
    networkPhaseChanged(START_CHANGE_POSITION, out.data);
}
void Hornet::remoteSetPhase(int next, PackedByteStream& in) {
    if (next != START_CHANGE_POSITION)
        return Logger->error("Hornet only supports setting start_change_position phase remotely");
    Record r(in, true);
    Visit sent;
    sent.record(r);
    // A visit without a dash is refused, because startDash reads the last one.
    if (!r.ok() || sent.dashes.empty())
        return Logger->error("the way of a hornet makes no sense", "Hornet.remote_set_phase");
    visit = sent;
    startDash(0.2);
}

// ---- stings ----

void Hornet::sting() { animation(visit.stings > 1 ? "sting_quick" : "sting"); }
void Hornet::frameShown(int frame) {
    if (!leaving && phase == ATTACK && frame == (sprite->animation() == "sting" ? 6 : 3)) pierce();
}
void Hornet::pierce() {
    --visit.stings;
    int damage = harm();
    InputSystem->shake(40, 0.3, 8, stingPosition());
    InputSystem->shake(damage, 0.1, 16, stingPosition());
    playSound("StingSound");
    if (Kolv* kolv = Level->getKolv(teamId)) kolv->requestMeleeDamage(damage, stingPosition(), this);
}

// ---- stun, death and a lost run ----

void Hornet::handleFullStun() {
    sprite->setRotation(0);
    animation("hit");
}
// A broken dash starts again from the present position towards the same goal. Otherwise the hornet
// hovers for an additional loop. Stings left from a broken attack are lost, since `isFresh` is
// already false and cross() draws new ones.
void Hornet::resumeAfterStagger() {
    if (phase == CHANGE_POSITION) return dash();
    ++visit.loops;
    phase = IDLE;
    animation("fly");
}
void Hornet::animateDeath() {
    phase = DIE;
    sprite->setRotation(0);
    animation("die");
    playSound("DieSound");
}
void Hornet::startLeaving() {
    Super::startLeaving();
    // Leaving CHANGE_POSITION ends a running dash in subProcess, and the rotation it gave the
    // sprite must be undone here.
    phase = ENTER;
    sprite->setRotation(0);
}
