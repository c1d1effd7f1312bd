/*
 * Gives flying monsters their starting points, goals, movement, shots and retreat. The host
 * chooses the points and writes them in `beginSpawnData`, and `readStart` reads them back, so both
 * must keep the same order and use the same `height`. After that, `flyOn` moves the monster along
 * `flight`, which `record` includes for players who join in mid-flight.
 */
#include "content/monster/FlyingMonster.h"
#include "content/monster/DirectProjectile.h"
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/Worldd.h"
#include "engine/scene/Scene.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"

REGISTER(FlyingMonster, c) {}

Node2D* FlyingMonster::startMark(std::string_view techId, const std::string& variant,
                                 const std::string& teamId) {
    auto world = Worldd::of(teamId);
    auto marks = world ? world->getFlyerPathProvider() : nullptr;
    Node2D* mark = marks ? marks->getSpawn(Data->text(techId, ".spawnpoint") + "_" + variant) : nullptr;
    if (!mark)
        Logger->error(std::string(techId) + " finds no way from the " + variant, "FlyingMonster.startMark");
    return mark;
}

void FlyingMonster::Goal::record(Record& r) {
    // Works in both directions: when writing, the side becomes a flag and then the same side
    // again; when reading, the packet overwrites the flag first.
    bool right = Utils::getSideBoolFromString(side);
    r.flag(right), r.vector(point);
    side = Utils::getSideStringFromBool(right);
}
PackedByteStream FlyingMonster::beginSpawnData(std::string_view techId, const std::string& variant,
                                               const std::string& teamId, Goal& goal,
                                               const std::string& height) {
    // Nothing is written until both points are found, so each failure returns an empty packet.
    PackedByteStream out;
    Node2D* start = startMark(techId, variant, teamId);
    if (!start) return out;
    auto points = Worldd::of(teamId)->getFlyerPathProvider();
    Node2D* point = points->getRandomPoint(goal.side + height);
    if (!point) {
        Logger->error(std::string(techId) + " finds no point on the " + goal.side,
                      "FlyingMonster.beginSpawnData");
        return out;
    }
    goal.point = point->globalPosition();
    out.encodeBool(Utils::getSideBoolFromString(variant));
    out.encodeVector(start->globalPosition());
    Record r(out, false);
    goal.record(r);
    out.encodeU8(points->getPointIndex(point, goal.side + height));
    return out;
}
bool FlyingMonster::readStart(PackedByteStream& in, Goal& goal, const std::string& height) {
    Record r(in, true);
    bool fromRight = false;
    Vec2 start;
    int index = 0;
    // `fromRight` is read only to get to the values behind it.
    r.flag(fromRight), r.vector(start), goal.record(r), r.byte(index);
    auto points = world->getFlyerPathProvider();
    Node2D* point = points ? points->getPoint(index, goal.side + height) : nullptr;
    // Checked before the monster is moved or takes the point, so a bad packet leaves no point
    // occupied.
    if (!r.ok() || !point) return false;
    setPosition(start);
    points->assignPointOccupation(point, this);
    return true;
}
void FlyingMonster::changeSides(Goal& goal, const std::string& height) {
    goal.side = Utils::getOtherSide(goal.side);
    Node2D* point = world->getFlyerPathProvider()->assignRandomPoint(goal.side + height, this);
    // Without a point to go to, the goal is the place where the monster already is.
    goal.point = point ? point->globalPosition() : position();
}

bool FlyingMonster::flyOn(double dt) {
    // Read before the step, so true is returned only when the line below has put the monster
    // exactly at the end of the curve.
    bool isThere = flight.isOver();
    setPosition(flight.place());
    flight.step(dt * pace());
    return isThere;
}

DirectProjectile* FlyingMonster::shootAt(Vec2 aim, std::string_view scene) {
    auto shot = makeScene<DirectProjectile>(scene);
    shot->teamId = teamId;
    shot->damageSource = damageSource;
    shot->origin = position();
    shot->target = aim;
    // `harm` returns whole numbers and keeps the rest for the next shot: a damage of 2.5 gives 2,
    // then 3.
    shot->damage = harm();
    shot->speed = Data->real(techId, ".shotspeed");
    shot->setPosition(position() + child<Node2D>("ProjectilePosition")->position());
    // The shot is added last because its `onReady` already uses `teamId` for its group name.
    return parent()->add(shot);
}

void FlyingMonster::record(Record& r) { Super::record(r), flight.record(r); }

// Turns the monster away from the Kolv; `leave` then moves it.
void FlyingMonster::startLeaving() {
    setFlip(position().x < Utils::getKolvPosition(teamId).x);
    animation("fly");
}
void FlyingMonster::leave(double dt) { rise(dt, 50, 0.1); }
void FlyingMonster::rise(double dt, double speed, double drift) {
    constexpr double OUT_OF_SIGHT_DISTANCE = 3000;
    double aside = position().x - Utils::getKolvPosition(teamId).x;
    if (std::abs(aside) > OUT_OF_SIGHT_DISTANCE) return; // too far away to be seen, so it needn't go on
    // With a drift of 0.1, a monster 200 pixels to the right moves right at 20 pixels a second,
    // and faster as it gets farther away. One straight above the Kolv only rises.
    setPosition(position() + Vec2(aside * drift, -speed) * dt);
}
