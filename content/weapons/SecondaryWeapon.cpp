/*
 * Runs the same fight on every peer, while the host decides when it starts and at whom it aims. On
 * the host, switchOver() and setTarget() tell the synchronizer of a change; keep() then carries
 * the state to the copies, which only note it. Their next physicsStep() acts on it and catches up
 * on the time that the message took. That time comes from the ping in ask() and answer(). init()
 * must run before nearest() and turnTo(), which need the probe.
 */
#include "content/weapons/SecondaryWeapon.h"
#include "content/kolv/CupolaPath.h"
#include "content/kolv/Foes.h"
#include "content/kolv/Kolv.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/net/Net.h"
#include "engine/scene/Program.h"
#include "systems/network/Network.h"

REGISTER(SecondaryWeapon, c) {
    c.field("techId", &SecondaryWeapon::techId)
        .remote("ask", &SecondaryWeapon::ask, FromMember)
        .remote("answer", &SecondaryWeapon::answer, FromHost);
}

// Chooses the starting place: the first gadget is beside the main weapon, so that both are visible, and a
// second one on the other side.
void SecondaryWeapon::init(CupolaPath* path) {
    constexpr double DISTANCE_FROM_MAIN_WEAPON = 0.14; // as a share of the rail
    pathProbe = path->createPathProbe(this);
    // The side is random, so only the host chooses; the others get the place through keep().
    if (!Network->isServer()) return;
    double middle = pathProbe->share(), way = Program::current->random.chance(0.5)
                                                  ? DISTANCE_FROM_MAIN_WEAPON
                                                  : -DISTANCE_FROM_MAIN_WEAPON;
    auto standsThere = [&](auto& node) {
        auto other = as<SecondaryWeapon>(node.get());
        // The product is positive if the other gadget is on the side chosen by `way`. With the
        // middle at 0.5, `way` at 0.14 and another gadget at 0.64, this one goes to 0.36.
        return other && other != this && other->pathProbe && (other->pathProbe->share() - middle) * way > 0;
    };
    pathProbe->moveBy(std::ranges::any_of(path->children(), standsThere) ? -way : way);
}
void SecondaryWeapon::remove() {
    if (pathProbe) pathProbe->free();
    free();
}

void SecondaryWeapon::keep(SaveRecord& save) {
    save.as("station", 200);
    double place = pathProbe ? pathProbe->progress() : 0;
    // Copies, because reading must not change `active` or `target` directly: physicsStep() has to
    // notice the difference and call start() or stop().
    bool isFighting = active;
    uint32_t foe = target ? uint32_t(target->monsterId()) : 0;
    save("probeOffset", place).forPeers(isFighting).forPeers(foe);
    if (!save.isReading()) return;
    if (pathProbe) pathProbe->setProgress(place);
    if (!save.isForPeers()) return;
    hostFights = isFighting, hostsFoe = foe;
    target = nullptr;
    // The smaller delay counts, so that one slow answer doesn't make the copy run ahead: 0.08 and
    // 0.3 seconds give 0.08.
    missed = std::min(way, lastWay);
}

// ---- autonomous fighting ----

bool SecondaryWeapon::fights() const { return Kolv::gadgetFights(teamId, techId); }

void SecondaryWeapon::physicsStep(double dt) {
    bool isHost = Network->isServer();
    if (!isHost) followHost(dt);
    if (target && !target->canBeHit()) target = nullptr;
    // The step of a switch has no fight; the missed time is kept for the next one.
    if (active != (isHost ? fights() : hostFights)) return switchOver();
    if (!active) return;
    // Catches up in steps of normal length: 0.05 missed seconds at a dt of 0.02 give three extra
    // steps before the regular one.
    for (; missed > 0; missed -= dt) fight(dt);
    fight(dt);
}
void SecondaryWeapon::switchOver() {
    active = !active;
    target = nullptr;
    active ? start() : stop();
    // Comes after the change, so that the state that is sent holds the new `active`.
    if (auto synchronizer = child<StateSynchronizer>(); synchronizer && Network->isServer())
        synchronizer->changed();
}

void SecondaryWeapon::followHost(double dt) {
    constexpr double SECONDS_BETWEEN_PINGS = 2;
    // The timer starts at 1000 seconds, so the first step already asks.
    if ((sinceAsked += dt) > SECONDS_BETWEEN_PINGS) {
        sinceAsked = 0;
        Network->rpcServer(remote(this, &SecondaryWeapon::ask));
    }
    auto director = WaveDirector::of(teamId);
    // Tried again in each step, until the monster has appeared here.
    if (!target && hostsFoe != 0 && director) target = director->getMonster(hostsFoe);
}
void SecondaryWeapon::ask() { remote(this, &SecondaryWeapon::answer).to(net().sender()); }
void SecondaryWeapon::answer() {
    bool isFirst = way == 0;
    // The timer has run since the question, so half of it is one way: 0.1 seconds give 0.05. The
    // first answer fills both delays, as a 0 in one of them would win in keep().
    lastWay = isFirst ? sinceAsked / 2 : way;
    way = sinceAsked / 2;
    auto synchronizer = child<StateSynchronizer>();
    // Earlier states were read with a delay of 0, so nothing was caught up. Now that the delay is
    // known, the state is requested again.
    if (isFirst && synchronizer) Network->rpcServer(remote(synchronizer, &StateSynchronizer::requestState));
}

void SecondaryWeapon::setTarget(Hittable* next) {
    // On clients this does nothing, so fight() may call it on every peer.
    if (!Network->isServer() || target.get() == next) return;
    target = next;
    if (auto synchronizer = child<StateSynchronizer>()) synchronizer->changed();
}

Hittable* SecondaryWeapon::nearest(const std::function<bool(const Hittable&)>& isMeant) const {
    // Turns that differ by less than SAME_TURN, a share of the rail, count as equal. Then the distance
    // decides, with a random factor of up to DISTANCE_NOISE.
    constexpr double SAME_TURN = 0.01, DISTANCE_NOISE = 1.1;
    Hittable* best = nullptr;
    double leastTurn = 0, leastWay = 0;
    tree().each<Hittable>(teamId + "-monster", [&](Hittable& each) {
        if (!isMeant(each)) return;
        double turn = std::abs(pathProbe->shareFacing(each.getCenter()) - pathProbe->share());
        double way =
            each.getCenter().distanceTo(globalPosition()) * Program::current->random.real(1, DISTANCE_NOISE);
        // Turns of 0.100 and 0.105 count as equal and the distance decides; with 0.1 and 0.2 the
        // smaller turn wins.
        bool isBetter = std::abs(turn - leastTurn) > SAME_TURN ? turn < leastTurn : way < leastWay;
        if (best && !isBetter) return;
        best = &each, leastTurn = turn, leastWay = way;
    });
    return best;
}

bool SecondaryWeapon::turnTo(Vec2 point, double most) {
    constexpr double AIM_TOLERANCE = 0.002; // as a share of the rail
    double way = pathProbe->shareFacing(point) - pathProbe->share();
    if (std::abs(way) > AIM_TOLERANCE) pathProbe->moveBy(clamp(way, -most, most));
    // Uses the way measured before the move: if 0.008 was left and `most` is 0.01, this step
    // arrives and already returns true.
    return std::abs(way) <= std::max(AIM_TOLERANCE, most);
}
