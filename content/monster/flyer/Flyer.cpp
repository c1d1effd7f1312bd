#include "content/monster/flyer/Flyer.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/ProjectileTargets.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Flyer, c) { MonsterKind::add<Flyer>("flyer"); }

namespace {
constexpr double BEND = 0.75, BEND_LENGTH = 150; // half-turns between the ways, and pixels
}

// ---- the host draws, the packet tells in the same order ----

Flyer::Visit Flyer::draw(const std::string& teamId, const std::string& side, Vec2 point) {
    auto& random = Program::current->random;
    Visit visit{.side = side, .point = point};
    visit.rotRandom = random.real();
    visit.dirRandom = random.real();
    int shots = Data->stabilizedRandomInt(int(Data->whole("flyer.minshots")),
                                          int(Data->whole("flyer.maxshots")), "flyershots", 5);
    auto kolv = Level->getKolv(teamId);
    auto targets = kolv ? as<ProjectileTargets>(kolv->getProjectileTargetProvider()) : nullptr;
    for (int i = 0; targets && i < shots; ++i) {
        Vec2 aim = targets->getRandom(point);
        int x = 8 - random.whole(0, 15);
        int y = 8 - random.whole(0, 15);
        visit.shots.push_back(aim + Vec2(x, y));
    }
    return visit;
}

void Flyer::recordAims(Record& r, Visit& visit) {
    r.real(visit.rotRandom), r.real(visit.dirRandom);
    r.list(visit.shots, [&](Vec2& aim) { r.vector(aim); });
}
void Flyer::recordPoint(Record& r, Visit& visit) {
    bool right = Utils::get_side_bool_from_string(visit.side);
    r.flag(right), r.vector(visit.point);
    visit.side = Utils::get_side_string_from_bool(right);
}

Bytes Flyer::get_spawn_data(const std::string& variant, const std::string& teamId) {
    std::string side = Utils::get_other_side(variant);
    Node2D* start = startMark("flyer", variant, teamId);
    if (!start) return {};
    auto points = Worldd::of(teamId)->getFlyerPathProvider();
    Node2D* point = points->getRandomPoint(side);
    if (!point) return Logger->error("flyer finds no point on the " + side, "Flyer.get_spawn_data"), Bytes();
    Visit visit = draw(teamId, side, point->globalPosition());
    int index = points->getPointIndex(point, side);
    PackedByteStream out;
    Record r(out, false);
    out.encode_bool(Utils::get_side_bool_from_string(variant));
    out.encode_vector(start->globalPosition());
    recordPoint(r, visit);
    r.byte(index);
    recordAims(r, visit);
    return out.data;
}
bool Flyer::set_spawn_data(PackedByteStream& in) {
    Record r(in, true);
    bool fromRight = false;
    Vec2 start;
    int index = 0;
    r.flag(fromRight), r.vector(start);
    recordPoint(r, visit);
    r.byte(index);
    recordAims(r, visit);
    auto points = world->getFlyerPathProvider();
    Node2D* point = points ? points->getPoint(index, visit.side) : nullptr;
    if (!r.ok() || !point) return false;
    setPosition(start);
    points->assignPointOccupation(point, this);
    return true;
}

void Flyer::remote_set_phase(int newPhase, PackedByteStream& in) {
    if (newPhase != MOVE) return Logger->error("Flyer only supports setting move phase remotely");
    Record r(in, true);
    Visit sent;
    recordPoint(r, sent);
    recordAims(r, sent);
    if (!r.ok()) return Logger->error("the way of a flyer makes no sense", "Flyer.remote_set_phase");
    visit = sent;
    fly();
}

void Flyer::record(Record& r) {
    Super::record(r);
    recordPoint(r, visit), recordAims(r, visit), r.choice(phase, WAIT);
}

// ---- from phase to phase ----

void Flyer::init() {
    supports_full_sync = true;
    if (!_createdDueToFullSync) fly();
}

void Flyer::fly() {
    phase = MOVE;
    setHittable(false);
    animation("fly");
    Vec2 direction = position().directionTo(visit.point);
    Vec2 out = direction.rotated((0.5 - visit.rotRandom) * BEND * PI) * BEND_LENGTH;
    Vec2 in = direction.rotated((1 + (0.5 - visit.dirRandom) * BEND) * PI) * BEND_LENGTH;
    flight = Flight(Curve({{position(), {}, out}, {visit.point, in, {}}}), Data->real(techId, ".speed"));
}

void Flyer::subProcess(double dt) {
    if (phase != MOVE) return;
    bool isThere = flyOn(dt);
    face(position().x + flight.direction().x);
    sprite->setSpeed(speedModifier);
    if (!isThere) return;
    grow();
    move_finished();
}

void Flyer::grow() {
    phase = GROW;
    animation("grow");
    face(Utils::get_kolv_position(teamId).x);
    playSound("AppearSound");
}
void Flyer::shoot() {
    if (visit.shots.empty()) return shrink();
    phase = SHOOT;
    animation("shoot");
}
void Flyer::shrink() {
    phase = SHRINK;
    animation("shrink");
    playSound("ShrinkSound");
}
void Flyer::moveOn() {
    if (Network->is_client()) {
        phase = WAIT;
        return animation("fly");
    }
    std::string side = Utils::get_other_side(visit.side);
    Node2D* point = world->getFlyerPathProvider()->assignRandomPoint(side, this);
    visit = draw(teamId, side, point ? point->globalPosition() : position());
    PackedByteStream out;
    Record r(out, false);
    recordPoint(r, visit);
    recordAims(r, visit);
    fly();
    networkPhaseChanged(MOVE, out.data);
}

// ---- what hangs on its pictures ----

void Flyer::frameShown(int frame) {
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
    if (phase != MOVE) shrink();
}
void Flyer::animateDeath() {
    phase = DIE;
    animation("die");
    playSound("DieSound");
}
