#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/drop/Drop.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "engine/net/Net.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Synchronizer.h"
#include <algorithm>

REGISTER(DroneDispatcher, c) {
    c.field("drone", &DroneDispatcher::drone)
        .remote("told", &DroneDispatcher::told, FromHost)
        .remote("killDrone", &DroneDispatcher::killDrone, FromHost);
}

namespace {
constexpr double LEAST_SECONDS_BETWEEN_PASSES = 0.4, MOST_SECONDS_BETWEEN_PASSES = 0.8,
                 UNREACHED_RETRY_SECONDS = 10;
constexpr int PATHS_PER_PASS = 8; // finding a path is slow
constexpr double MOST_LUMP_SPEED = 5;
constexpr double OUTSIDE_WORLD_DISTANCE = 100'000; // lumps this far out go to the team without a drone
constexpr double FIRST_BERTH_DISTANCE = 21, BERTH_DISTANCE = 17;
constexpr int BERTHS = 3;
} // namespace

void DroneDispatcher::init(const std::string& team) {
    teamId = team;
    join(teamId + "-dronedispatcher");
}

// ---- the number of drones ----

std::vector<TransportDrone*> DroneDispatcher::getOwnDrones() const {
    std::vector<TransportDrone*> own;
    for (auto& each : drones)
        if (each && !each->isDying()) own.push_back(each.get());
    return own;
}

// Upgrades may change the number several times in a frame: only the last value counts.
void DroneDispatcher::setAmount(int count) {
    amount = count;
    later([this] { settleAmount(); });
}
void DroneDispatcher::settleAmount() {
    if (!Network->isServer() || !Level->drops) return;
    auto own = getOwnDrones();
    for (int missing = amount - int(own.size()); missing > 0; --missing) networkSpawnDrone();
    for (int last = int(own.size()); last > amount; --last)
        parent()->child<Synchronizer>()->networkRpc(
            remote(this, &DroneDispatcher::killDrone, own[size_t(last) - 1]->errand.UID), HERE_TOO);
}
void DroneDispatcher::setBaseSpeed(double speed) {
    baseSpeed = speed;
    for (auto each : getOwnDrones()) each->errand.baseSpeed = speed;
}

void DroneDispatcher::networkSpawnDrone() {
    if (!Network->isServer()) return;
    auto fresh = makeScene<TransportDrone>(drone);
    Errand first = fresh->errand;
    first.UID = Program::current->random.whole();
    first.position = globalPosition();
    launch(fresh, first);
    tell(*drones.back(), drones.back()->now());
}

// Clients get the positions of drops only near their Tarrows. The host also sends them the position of a drop
// that a drone is to fetch.
static void showTarget(int before, int next) {
    if (before == next) return;
    if (before >= 0) Level->drops->forceVisible(before, false);
    if (next >= 0) Level->drops->forceVisible(next, true);
}
// Removes a drone. Its cargo falls where the drone was.
void DroneDispatcher::killDrone(int64_t uid) {
    for (auto each : getOwnDrones()) {
        if (each->errand.UID != uid) continue;
        if (Network->isServer()) {
            showTarget(each->errand.targettedDrop, -1);
            for (auto& type : each->errand.cargo) {
                Data->changeByInt("inventory.total" + type, -1); // networkSpawn counts the piece again
                Level->drops->networkSpawn({.type = type, .position = each->position()});
            }
        }
        each->free();
    }
}
void DroneDispatcher::remove() {
    for (auto each : getOwnDrones()) each->free();
    drones.clear();
}

// ---- the state of the drones, which the host sends to all peers ----

void DroneDispatcher::keep(SaveRecord& save) {
    std::vector<Errand> errands;
    for (auto each : getOwnDrones()) errands.push_back(each->now());
    save("drones", errands);
    if (!save.isReading() || !Level->drops) return;
    for (auto each : getOwnDrones())
        if (std::ranges::find(errands, each->errand.UID, &Errand::UID) == errands.end()) each->free();
    for (auto& errand : errands) take(errand);
}

void DroneDispatcher::take(const Errand& errand) {
    auto own = getOwnDrones();
    auto known = std::ranges::find(own, errand.UID, [](auto each) { return each->errand.UID; });
    known != own.end() ? (*known)->take(errand) : launch(makeScene<TransportDrone>(drone), errand);
}
void DroneDispatcher::launch(TransportDrone* fresh, const Errand& errand) {
    auto own = getOwnDrones();
    fresh->teamId = teamId;
    fresh->take(errand);
    if (baseSpeed > 0) fresh->errand.baseSpeed = baseSpeed;
    fresh->berth =
        globalPosition() - Vec2(FIRST_BERTH_DISTANCE + BERTH_DISTANCE * double(own.size() % BERTHS), 0);
    drones.assign(own.begin(), own.end());
    drones.emplace_back(fresh);
    Level->drops->add(fresh);
    if (!Network->isServer()) return;
    fresh->dropPickedUp.connect(this, &DroneDispatcher::pickUp, fresh);
    fresh->requestPathHome.connect(this, &DroneDispatcher::sendHome, fresh);
    fresh->dropRetrieved.connect(this, &DroneDispatcher::retrieve, fresh);
    fresh->stoppedTargetingDrop.connect(this, &DroneDispatcher::stop, fresh);
}

void DroneDispatcher::tell(TransportDrone& drone, Errand next) {
    showTarget(drone.errand.targettedDrop, next.targettedDrop);
    drone.take(next);
    PackedByteStream out;
    next.writeTo(out);
    parent()->child<Synchronizer>()->networkRpc(remote(this, &DroneDispatcher::told, out.data));
}
void DroneDispatcher::told(Bytes bytes) {
    Errand errand;
    auto in = PackedByteStream::fromBytes(std::move(bytes));
    if (!errand.readFrom(in)) return net().refuse("a drone's errand", "it is cut short or makes no sense");
    if (Level->drops) take(errand);
}

// ---- on the host: errands for the drones ----

void DroneDispatcher::frame(double dt) {
    if (!Network->isServer() || drones.empty()) return;
    if ((clock += dt) < nextPass) return;
    nextPass =
        clock + Program::current->random.real(LEAST_SECONDS_BETWEEN_PASSES, MOST_SECONDS_BETWEEN_PASSES);
    dispatch();
}

// Lumps near the Kolv come first, those that no drone could reach before come last.
std::vector<Drop*> DroneDispatcher::looseDrops() const {
    std::vector<std::tuple<bool, double, Drop*>> loose;
    auto own = getOwnDrones();
    for (auto& [uid, each] : Level->drops->drops) {
        auto drop = as<Drop>(each);
        if (!drop || drop->carryableType != "resource" || !TransportDrone::canTransport(drop)) continue;
        if (drop->velocity().length() > MOST_LUMP_SPEED) continue;
        auto shunned = unreached.find(uid);
        if (shunned != unreached.end() && shunned->second > clock) continue;
        if (std::ranges::any_of(own, [=](auto drone) { return drone->errand.targettedDrop == uid; }))
            continue;
        loose.emplace_back(shunned != unreached.end(), drop->globalPosition().distanceTo(shaft()), drop);
    }
    std::ranges::stable_sort(loose, {}, [](auto& each) { return std::pair(get<0>(each), get<1>(each)); });
    std::vector<Drop*> drops;
    for (auto& each : loose) drops.push_back(get<2>(each));
    return drops;
}

void DroneDispatcher::dispatch() {
    std::vector<TransportDrone*> waiting;
    for (auto each : getOwnDrones())
        if (each->errand.state == Errand::WAIT) waiting.push_back(each);
    if (waiting.empty()) return;
    std::erase_if(unreached, [](auto& entry) { return !Level->drops->getDrop(entry.first); });
    int tries = PATHS_PER_PASS;
    for (Drop* drop : looseDrops()) {
        if (waiting.empty() || tries-- == 0) return;
        Vec2 place = drop->globalPosition();
        if (place.distanceTo(shaft()) > OUTSIDE_WORLD_DISTANCE) {
            Level->drops->networkShrink(drop, teamId);
            continue;
        }
        auto nearest = std::ranges::min_element(
            waiting, {}, [=](auto each) { return each->position().distanceTo(place); });
        Errand next = (*nearest)->now();
        next.currentPath = findWayToDrop(next.position, place);
        if (next.currentPath.empty()) {
            unreached[drop->UID] = clock + UNREACHED_RETRY_SECONDS;
            continue;
        }
        unreached.erase(drop->UID);
        next.state = Errand::PICKUP;
        next.targettedDrop = drop->UID;
        tell(**nearest, next);
        waiting.erase(nearest);
    }
}

// ---- ways ----

// The open cell below the Kolv, where all ways into the mine begin.
Vec2 DroneDispatcher::shaft() const {
    auto kolv = Level->placeOf(teamId);
    return {kolv ? kolv->x : 0, Const::TILE_OFFSET.y - GameWorldService::TILE_SIZE};
}

// Searches the path from its end: if that is a lump that is shut in, only a few cells have to be searched.
std::vector<Vec2> DroneDispatcher::findWay(Vec2 from, Vec2 to) const {
    Map* map = Level->map;
    if (!map) return {};
    Vec2 entrance = shaft();
    auto inMine = [=](Vec2 place) { return place.y < entrance.y ? entrance : place; };
    Vec2 goal = inMine(to);
    auto isFound = [=](Vec2i cell) { // there are no paths through places that players haven't found
        return map->isTileEmpty(cell) && map->getVisibleTileCoords().contains(cell);
    };
    for (Vec2 offset : Const::PATHFINDING_OFFSETS) {
        Vec2 start = inMine(from + offset);
        if (start == goal) return {goal}; // both are above the mine, which may not be open yet
        if (start != entrance && !isFound(map->getTileCoord(start))) continue;
        auto path = map->findPath(goal, start, teamId);
        if (path && !path->empty()) {
            std::ranges::reverse(*path);
            return *path;
        }
        // No path from the drone's own cell: the cells beside it have none either.
        if (offset == Vec2()) return {};
    }
    return {};
}

// Whether the place is above the mine and nearer to another team's Kolv than to ours.
bool DroneDispatcher::isAtOthers(Vec2 place) const {
    if (place.y >= shaft().y) return false;
    auto distance = [&](const std::string& team) {
        auto kolv = Level->placeOf(team);
        return kolv ? std::abs(kolv->x - place.x) : 1e9;
    };
    return std::ranges::any_of(Level->teams, [&](auto& team) { return distance(team) < distance(teamId); });
}
std::vector<Vec2> DroneDispatcher::findWayToDrop(Vec2 from, Vec2 drop) const {
    if (isAtOthers(drop)) return {};
    double middle = shaft().x;
    if (drop.y <= Const::KOLV_CELLAR_ENTRANCE_Y) return {from, {middle, from.y}, drop, {middle, drop.y}};
    auto path = findWay(from, drop);
    constexpr double HALL_Y = 10;
    if (!path.empty() && path[0] == shaft()) path.insert(path.begin(), {middle, HALL_Y});
    return path;
}

// ---- on the host: results from the drones ----

void DroneDispatcher::pickUp(TransportDrone* drone) {
    auto drop = as<Drop>(Level->drops->getDrop(drone->errand.targettedDrop));
    if (!drop) return stop(drone);
    Errand next = drone->now();
    next.state = Errand::WAIT_FOR_PATH_HOME;
    next.targettedDrop = -1;
    next.cargo = drop->contents();
    tell(*drone, next);
    drop->remove();
    Level->drops->networkFreeDrop(drop->UID);
}
void DroneDispatcher::sendHome(TransportDrone* drone) {
    if (!drone->isLoaded()) return stop(drone); // the pack that it fetched was empty
    Kolv* kolv = Level->getKolv(teamId);
    auto target = kolv ? kolv->getDropTarget(drone->errand.cargo[0]) : nullptr;
    Errand next = drone->now();
    next.currentPath = findWay(next.position, shaft());
    if (!target || next.currentPath.empty()) return; // the drone will ask again
    constexpr double ABOVE_FLOOR_Y = -38;
    next.currentPath.emplace_back(shaft().x, ABOVE_FLOOR_Y);
    next.targetSpot = target->dropTarget();
    next.state = Errand::RETRIEVE;
    next.cooldown = 0;
    tell(*drone, next);
}
void DroneDispatcher::retrieve(TransportDrone* drone) {
    Errand next = drone->now();
    for (auto& type : std::exchange(next.cargo, {})) Drops::credit(teamId, type);
    next.state = Errand::WAIT;
    next.baseSpeed = drone->speedAfter(++next.deliveredResources);
    tell(*drone, next);
}
void DroneDispatcher::stop(TransportDrone* drone) {
    Errand next = drone->now();
    next.state = Errand::WAIT;
    next.targettedDrop = -1;
    next.currentPath.clear();
    tell(*drone, next);
}
