#include "content/weapons/SecondaryWeapon.h"
#include "content/kolv/CupolaPath.h"
#include "content/kolv/Kolv.h"
#include "content/shared/StateSynchronizer.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/network/Network.h"

REGISTER(SecondaryWeapon, c) { c.field("techId", &SecondaryWeapon::techId); }

void SecondaryWeapon::init(CupolaPath* path) { pathProbe = path->createPathProbe(this); }
void SecondaryWeapon::remove() {
    if (pathProbe) pathProbe->free();
    free();
}

void SecondaryWeapon::keep(SaveRecord& save) {
    save.as("station", 200);
    double place = pathProbe ? pathProbe->progress() : 0;
    uint32_t foe = target ? uint32_t(target->monsterId()) : 0;
    save("probeOffset", place).forPeers(foe);
    if (!save.isReading()) return;
    if (pathProbe) pathProbe->setProgress(place);
    auto director = as<WaveDirector>(Level->monstersByTeamId[teamId]);
    if (save.isForPeers()) target = director ? director->getMonster(foe) : nullptr;
}

// ---- on its own ----

bool SecondaryWeapon::fights() const { return Kolv::gadgetFights(teamId, techId); }

void SecondaryWeapon::physicsStep(double dt) {
    if (GameWorld->paused) return;
    if (active == fights()) {
        if (target && !target->canBeHit()) target = nullptr;
        if (active) fight(dt);
        return;
    }
    active = !active;
    target = nullptr;
    active ? start() : stop();
}

void SecondaryWeapon::setTarget(Hittable* next) {
    if (!Network->is_server() || target.get() == next) return;
    target = next;
    if (auto synchronizer = child<StateSynchronizer>()) synchronizer->changed();
}

Hittable* SecondaryWeapon::nearest(const std::function<bool(const Hittable&)>& isMeant) const {
    constexpr double SAME = 0.01; // of the rail
    Hittable* best = nullptr;
    double leastTurn = 0, leastWay = 0;
    tree().each<Hittable>(teamId + "-monster", [&](Hittable& each) {
        if (!isMeant(each)) return;
        double turn = std::abs(pathProbe->shareFacing(each.getCenter()) - pathProbe->share());
        double way = each.getCenter().distanceTo(globalPosition());
        bool isBetter = std::abs(turn - leastTurn) > SAME ? turn < leastTurn : way < leastWay;
        if (best && !isBetter) return;
        best = &each, leastTurn = turn, leastWay = way;
    });
    return best;
}

bool SecondaryWeapon::turnTo(Vec2 point, double most) {
    constexpr double AIMED = 0.002; // of the rail
    double way = pathProbe->shareFacing(point) - pathProbe->share();
    if (std::abs(way) > AIMED) pathProbe->moveBy(clamp(way, -most, most));
    return std::abs(way) <= std::max(AIMED, most);
}
