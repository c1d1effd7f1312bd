// The part of a carrier that unloads into the Kolv or into the lift. It pulls the row of loads together
// before it hands over the next one, so that nothing gets stuck below an edge.
#include "content/drop/Drop.h"
#include "content/gadgets/lift/Lift.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "content/tarrow/tarrow3/ResourceChainManager.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/Utils.h"

namespace {
constexpr double SHAFT_MOUTH_Y = 60, SHAFT_HALF_WIDTH = 15, FLOOR_Y = 3; // pixels, relative to the Kolv
constexpr Vec2 OVER_SHAFT{0, -12}; // where loads are pulled up, relative to the Kolv
constexpr double HOME_SPEED = 500, ARRIVAL_DISTANCE = 9;
constexpr double SECONDS_BETWEEN_LOADS = 0.3, LATE_AFTER_SECONDS = 2;
constexpr double FARTHEST_FROM_LIFT = 13, LIFT_RELEASE_UPWARD_IMPULSE = 100;
} // namespace

// ---- arriving at the Kolv or at the lift ----

Kolv* KunaiCarrier::home() const { return Level->getKolv(teamId()); }

// If the carrier has reached its Kolv, sends it to the place where it unloads, and returns true.
bool KunaiCarrier::reachHome() {
    Kolv* kolv = home();
    if (!kolv) return false;
    Vec2 inside = position() - kolv->globalPosition();
    bool isInShaft = std::abs(inside.x) <= SHAFT_HALF_WIDTH && inside.y < SHAFT_MOUTH_Y;
    if (!isInShaft && inside.y > Const::KOLV_CELLAR_ENTRANCE_Y &&
        !Utils::isPositionInSecondaryStation(position(), teamId()))
        return false;
    state = State::Homeward;
    gravityScale = 0;
    tell();
    return true;
}

// If the carrier has reached its own team's lift, at any height, begins to unload there, and returns true.
bool KunaiCarrier::reachLift() {
    std::optional<Vec2> dock;
    tree().each<Lift>("mineshaft", [&](Lift& lift) {
        Vec2 top = lift.globalPosition(), inside = position() - top;
        if (lift.teamId == teamId() && std::abs(inside.x) <= FARTHEST_FROM_LIFT && inside.y >= 0 &&
            inside.y <= lift.height)
            dock = Vec2(top.x, position().y);
    });
    if (dock) rest(State::Lifting, *dock);
    return dock.has_value();
}

// ---- unloading ----

void KunaiCarrier::unload(double dt) {
    Kolv* kolv = home();
    if (state != State::Lifting && !kolv) return fallOn();
    if (state == State::Homeward) {
        Vec2 inside = position() - kolv->globalPosition();
        // A carrier that arrives beside the shaft first moves over to it.
        bool isAside = inside.y > FLOOR_Y && std::abs(inside.x) > ARRIVAL_DISTANCE;
        Vec2 way = (isAside ? Vec2(0, inside.y) : OVER_SHAFT) - inside;
        setVelocity(way.limitLength(HOME_SPEED * dt) / dt);
        if (!isAside && way.length() <= ARRIVAL_DISTANCE)
            rest(State::Unloading, kolv->globalPosition() + OVER_SHAFT);
        return;
    }
    if (std::exchange(isRestored, false)) rest(state, position());
    waited += dt;
    if ((untilNext -= dt) > 0 || carriedCarryables.empty()) return;
    bool isLate = waited > LATE_AFTER_SECONDS;
    if (isLate || chainManager->isGathered()) return releaseNext(isLate);
    chainManager->gather();
}

void KunaiCarrier::releaseNext(bool isLate) {
    Carryable* load = carriedCarryables[0];
    untilNext = SECONDS_BETWEEN_LOADS;
    waited = 0;
    auto drop = as<Drop>(load);
    DropTarget* target = drop && state == State::Unloading ? home()->getDropTarget(drop->type) : nullptr;
    target ? drop->floatToDropTarget(target) : Level->drops->networkDropFromAll(load);
    // For a load that is already on its way home, `floatToDropTarget` does nothing. Then the carrier lets go
    // of it here.
    if (load->isCarriedBy(this)) Level->drops->networkDropFromAll(load);
    if (state == State::Lifting) load->setVelocity({}), load->impulse(Vec2::UP * LIFT_RELEASE_UPWARD_IMPULSE);
    // A load that didn't come in time is stuck below the Kolv's hall, so it no longer collides with rock.
    if (isLate && target) load->setMasksLayer(Const::LAYER_TILE_COLLISION, false);
}
