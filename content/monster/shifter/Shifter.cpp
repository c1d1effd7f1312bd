/*
 * Runs a monster that jumps from side to side and then shoots. getSpawnData packs the start, the
 * plan and a point index, and setSpawnData reads them in the same order. After init, the ends of
 * animations drive everything: animationEnded leads to finishTeleport or goOn. There the host
 * picks the next step and sends it with its plan through tell, while a client waits until
 * remoteSetPhase brings it. Both then run the step through enter.
 */
#include "content/monster/shifter/Shifter.h"
#include "content/monster/DirectProjectile.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/ProjectileTargets.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Shifter, c) { MonsterKind::add<Shifter>(6, "shifter", {"idle", 27, 44}); }

// ---- arrival ----

void Shifter::recordPlan(Record& r, Plan& plan) {
    // The side travels as one flag. On reading, r.flag overwrites `right`, and the last line turns
    // it back into the string.
    bool right = Utils::getSideBoolFromString(plan.side);
    r.flag(right), r.vector(plan.targetPos), r.vector(plan.randomShotPosition);
    plan.side = Utils::getSideStringFromBool(right);
}
Bytes Shifter::getSpawnData(const std::string& variant, const std::string& teamId) {
    Node2D* start = startMark("shifter", variant, teamId);
    if (!start) return {};
    auto points = Worldd::of(teamId)->getFlyerPathProvider();
    Plan plan{.side = Utils::getOtherSide(variant)};
    Node2D* point = points->getRandomPoint(plan.side);
    if (!point) return Logger->error("shifter finds no point", "Shifter.get_spawn_data", plan.side), Bytes();
    plan.targetPos = point->globalPosition();
    PackedByteStream out;
    Record r(out, false);
    out.encodeVector(start->globalPosition());
    recordPlan(r, plan);
    out.encodeU8(points->getPointIndex(point, plan.side));
    return out.data;
}
bool Shifter::setSpawnData(PackedByteStream& in) {
    Record r(in, true);
    Vec2 start;
    int index = 0;
    r.vector(start), recordPlan(r, plan), r.byte(index);
    auto points = world->getFlyerPathProvider();
    Node2D* point = points ? points->getPoint(index, plan.side) : nullptr;
    // The index counts within plan.side, so the plan must be read first. The point is not occupied
    // until the whole packet has proved readable.
    if (!r.ok() || !point) return false;
    setPosition(start);
    points->assignPointOccupation(point, this);
    return true;
}
void Shifter::init() {
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    // finishTeleport takes one off at once: with 2 drawn, one more teleport comes before the first
    // shot.
    teleportsLeft = Data->stabilizedRandomInt(2, 3, "shifterfirstteleportations", 4);
    finishTeleport();
}
void Shifter::record(Record& r) {
    Super::record(r);
    recordPlan(r, plan), r.choice(phase, WAIT), r.whole(teleportsLeft);
}

// ---- decisions of the host ----

void Shifter::goOn() {
    if (Network->isClient()) {
        phase = WAIT;
        return animation("idle");
    }
    if (teleportsLeft > 0) {
        // If no point is found, targetPos keeps its value and the shifter reappears where it was.
        plan.side = Utils::getOtherSide(plan.side);
        Node2D* point = world->getFlyerPathProvider()->assignRandomPoint(plan.side, this);
        if (point) plan.targetPos = point->globalPosition();
        return tell(TELEPORT);
    }
    // Without targets, the last aim is scattered anew. The result goes into the plan, so that
    // peers shoot at the same spot.
    Vec2 aim = plan.randomShotPosition;
    if (auto targets = ProjectileTargets::of(teamId)) aim = targets->getRandom(plan.targetPos);
    plan.randomShotPosition = ProjectileTargets::scattered(aim, Program::current->random);
    tell(SHOOT);
}
void Shifter::tell(Phase next) {
    PackedByteStream out;
    Record r(out, false);
    recordPlan(r, plan);
    enter(next);
    networkPhaseChanged(next, out.data);
}
void Shifter::remoteSetPhase(int next, PackedByteStream& in) {
    Record r(in, true);
    // Read into a separate plan, so that a bad packet leaves the present one as it was.
    Plan sent;
    recordPlan(r, sent);
    if (!r.ok() || (next != TELEPORT && next != SHOOT))
        return Logger->error("the step of a shifter makes no sense", "Shifter.remote_set_phase", next);
    plan = sent;
    enter(Phase(next));
}

// ---- jumps and shots ----

void Shifter::enter(Phase next) {
    phase = next;
    // A copy that lags behind in its teleports is thus in the right place before it charges.
    if (next == SHOOT) jumpTo(plan.targetPos);
    animation(next == SHOOT ? "shoot" : "teleport_start");
    playSound(next == SHOOT ? "ChargingSound" : "TeleportAwaySound");
}
void Shifter::finishTeleport() {
    moveFinished();
    jumpTo(plan.targetPos);
    face(Utils::getKolvPosition(teamId).x);
    animation("teleport_end");
    playSound("TeleportAppearSound");
    --teleportsLeft;
}
void Shifter::frameShown(int frame) {
    if (sprite->animation() != "shoot" || frame != 28) return;
    shootAt(plan.randomShotPosition, "content/monster/shifter/ShifterProjectile");
    playSound("ShootSound");
}
void Shifter::animationEnded() {
    auto name = sprite->animation();
    // startLeaving also plays "teleport_start", and finishTeleport would bring the shifter back at
    // its end.
    if (leaving) return;
    if (name == "teleport_start") return finishTeleport();
    // Must come before goOn, which would shoot again at 0.
    if (name == "shoot") teleportsLeft = Data->stabilizedRandomInt(1, 3, "shifterteleportations", 4);
    if (name == "shoot" || name == "teleport_end") goOn();
}

// ---- stun, death and a lost run ----

void Shifter::handleFullStun() {
    child<Sound>("ChargingSound")->stop();
    animation("hit");
}
// After a stun the shifter disappears and comes back, without choosing another place.
void Shifter::resumeAfterStagger() {
    // This teleport counts too. After a stun while charging, teleportsLeft goes from 0 to -1, and
    // goOn then starts the shot afresh.
    if (Network->isServer()) return tell(TELEPORT);
    phase = WAIT;
    animation("idle");
}
void Shifter::animateDeath() {
    phase = DIE;
    child<Sound>("ChargingSound")->stop();
    animation("die");
    playSound("DieSound");
}
void Shifter::startLeaving() {
    child<Sound>("ChargingSound")->stop();
    animation("teleport_start");
}
