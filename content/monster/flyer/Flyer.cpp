/*
 * Runs a monster through repeated visits: it flies to a point, grows, fires its list of shots,
 * shrinks and flies on. The flight advances in subProcess, while the ends of animations drive the
 * other steps. A `Visit` holds the goal, the random numbers for the curve and the targets; the
 * host draws it in moveOn and sends it, and a client stays in WAIT until remoteSetPhase delivers
 * it. Writer and reader share the record functions, so that both keep the same order of fields.
 */
#include "content/monster/flyer/Flyer.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/ProjectileTargets.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Flyer, c) { MonsterKind::add<Flyer>(1, "flyer", {"fly", 30, 26}); }

const Flyer::Manner Flyer::OWN{"flyer", "", 5, 0.75, 150, Easing::Quad, true};

// ---- random choices, which the host makes and sends ----

void Flyer::drawAims(Visit& visit, const Manner& manner, const std::string& teamId) {
    // The targets are chosen from `visit.point`, so the goal must be settled before this is
    // called.
    auto& random = Program::current->random;
    visit.rotRandom = random.real();
    visit.dirRandom = random.real();
    int shots = Data->stabilizedRandomInt(int(Data->whole(manner.techId, ".minshots")),
                                          int(Data->whole(manner.techId, ".maxshots")),
                                          manner.techId + "shots", int(manner.shotCountThreshold));
    auto targets = ProjectileTargets::of(teamId);
    // A stun can end a visit with shots left over, and they must not be carried into the next one.
    visit.shots.clear();
    // Without targets the list stays empty, and shoot() then goes straight on to shrink().
    for (int i = 0; targets && i < shots; ++i) {
        Vec2 aim = targets->getRandom(visit.point);
        visit.shots.push_back(ProjectileTargets::scattered(aim, random));
    }
}
void Flyer::recordAims(Record& r, Visit& visit) {
    r.real(visit.rotRandom), r.real(visit.dirRandom);
    r.list(visit.shots, [&](Vec2& aim) { r.vector(aim); });
}

Bytes Flyer::startVisits(const Manner& manner, const std::string& variant, const std::string& side,
                         const std::string& teamId) {
    Visit visit;
    visit.side = side;
    auto out = beginSpawnData(manner.techId, variant, teamId, visit, manner.height);
    if (out.isEmpty()) return {};
    // The aims are appended behind the start data, the order in which setSpawnData reads them.
    drawAims(visit, manner, teamId);
    Record r(out, false);
    recordAims(r, visit);
    return out.data;
}
Bytes Flyer::getSpawnData(const std::string& variant, const std::string& teamId) {
    return startVisits(OWN, variant, Utils::getOtherSide(variant), teamId);
}
bool Flyer::setSpawnData(PackedByteStream& in) {
    if (!readStart(in, visit, manner().height)) return false;
    Record r(in, true);
    recordAims(r, visit);
    return r.ok();
}

void Flyer::remoteSetPhase(int newPhase, PackedByteStream& in) {
    if (newPhase != MOVE)
        return Logger->error(std::string(classInfo().name) + " only supports setting move phase remotely");
    Record r(in, true);
    // Reads into a copy first, so that a malformed packet leaves the current visit as it was.
    Visit sent;
    sent.record(r), recordAims(r, sent);
    if (!r.ok()) return Logger->error("the way of a " + techId + " makes no sense", "Flyer.remote_set_phase");
    visit = sent;
    fly();
}

void Flyer::record(Record& r) {
    Super::record(r);
    visit.record(r), recordAims(r, visit), r.choice(phase, WAIT);
}

// ---- phases ----

void Flyer::init() {
    supportsFullSync = true;
    // After a full sync the phase and the visit come from record(); calling fly() would start a
    // new flight from wherever the monster is.
    if (!createdDueToFullSync) fly();
}

void Flyer::fly() {
    phase = MOVE;
    auto& own = manner();
    if (own.hides) setHittable(false);
    animation("fly");
    Vec2 direction = position().directionTo(visit.point);
    // Both handles turn away from the straight line by up to half of `bend`. With 0.75 that is
    // 0.375 of a half turn, or 67.5 degrees to either side; a random number of 0.5 gives no turn.
    // The second handle is turned by a further half turn, so that it points back towards the
    // start.
    Vec2 out = direction.rotated((0.5 - visit.rotRandom) * own.bend * PI) * own.bendLength;
    Vec2 in = direction.rotated((1 + (0.5 - visit.dirRandom) * own.bend) * PI) * own.bendLength;
    flight = Flight(Curve({{position(), {}, out}, {visit.point, in, {}}}), Data->real(techId, ".speed"),
                    own.easing);
}

void Flyer::subProcess(double dt) {
    if (phase != MOVE) return;
    bool isThere = flyOn(dt);
    face(position().x + flight.direction().x);
    sprite->setSpeed(speedModifier);
    if (isThere) arrive();
}

void Flyer::arrive() {
    phase = GROW;
    animation("grow");
    face(Utils::getKolvPosition(teamId).x);
    playSound("AppearSound");
    moveFinished();
}
// Called after "grow" and after each "shoot". With three shots the animation plays three times,
// and the fourth call finds the list empty and shrinks.
void Flyer::shoot() {
    if (visit.shots.empty()) return shrink();
    phase = SHOOT;
    animation(shot());
}
void Flyer::shrink() {
    phase = SHRINK;
    animation("shrink");
    playSound("ShrinkSound");
}
void Flyer::moveOn() {
    if (Network->isClient()) {
        phase = WAIT;
        return animation("fly");
    }
    changeSides(visit, manner().height);
    // Has to follow changeSides, as the targets depend on the new point.
    drawAims(visit, manner(), teamId);
    PackedByteStream out;
    Record r(out, false);
    visit.record(r), recordAims(r, visit);
    fly();
    networkPhaseChanged(MOVE, out.data);
}

// ---- actions at certain frames ----

void Flyer::frameShown(int frame) {
    // The numbers belong to the pictures in FlyerArt.cpp. Only the name "shoot" fires here, so a
    // kind whose shot() returns another name must handle its own frames.
    auto& name = sprite->animation();
    if (name == "grow" && frame == 2)
        setHittable(true);
    else if (name == "shrink" && frame == 3)
        setHittable(false);
    else if (name == "shoot" && frame == 4)
        fire();
}
void Flyer::animationEnded() {
    auto name = sprite->animation();
    if (name == "grow" || name == "shoot")
        shoot();
    else if (name == "shrink")
        moveOn();
}

void Flyer::fire() {
    if (visit.shots.empty()) return;
    shootAt(visit.shots.back(), "content/monster/flyer/FlyerProjectile");
    visit.shots.pop_back();
    playSound("ShootSound");
}

// ---- stun and death ----

void Flyer::stagger() {
    if (phase != MOVE) animation("hit");
}
void Flyer::resumeAfterStagger() {
    // A stun near the Kolv ends the visit early and forfeits the remaining shots. A stun in flight
    // keeps the phase, so the flight can go on.
    if (phase != MOVE) shrink();
}
void Flyer::animateDeath() {
    // Leaving MOVE also ends the flight, since subProcess moves the monster in that phase only.
    phase = DIE;
    animation("die");
    playSound("DieSound");
}
