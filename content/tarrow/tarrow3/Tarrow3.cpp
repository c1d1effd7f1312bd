/*
 * Builds the jumper, limits the calls it takes from its owner, and runs its step. onBuilt wires up
 * the nodes and lends the chain manager the list of loads. physicsStep lets the base class go
 * first, picks the floor limits, and then either rests the jumper or handles loads, movement, hook
 * and looks, in that order. Movement runs only on the peer that plays the jumper.
 * `loadoutClimbingMode` and `drillClimbActive` switch parts of the step off.
 */
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "content/shared/Carryable.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Ridden.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tarrow/tarrow3/KunaiTrajectoryPredictor.h"
#include "content/tarrow/tarrow3/ResourceChainManager.h"
#include "engine/net/Limits.h"
#include "engine/physics/RayNode.h"
#include "game/Level.h"
#include "game/stage/StageManager.h"
#include "systems/style/Style.h"

REGISTER(Tarrow3, c) {
    // Rounding may leave a length between 0.99 and 1.01. A zero vector fails, and so does NaN, for
    // which the comparison is false.
    constexpr Limit direction{"a direction", [](const Limit&, const Object&, const Value& aim) {
                                  return std::abs(aim.vec2().length() - 1) < 0.01;
                              }};
    constexpr Limit sonarCell{"a cell that its blades can reach",
                              [](const Limit&, const Object& tarrow, const Value& cell) {
                                  // The cast holds because this limit is used only for a call of
                                  // Tarrow3 itself.
                                  return static_cast<const Tarrow3&>(tarrow).reachesByBlade(cell.as<Vec2i>());
                              }};
    // The limits stand in the order of the parameters: `charged`, `aim`, `start`.
    c.remote("networkThrowKunai", &Tarrow3::networkThrowKunai, FromOwner)
        .accepts(usualLimit, direction, within(FARTHEST_CALL_DISTANCE))
        .remote("networkThrowAnim", &Tarrow3::networkThrowAnim, FromOwner)
        .accepts(direction)
        .remote("revealBySonar", &Tarrow3::revealBySonar, FromOwner)
        .accepts(sonarCell)
        .remote("network_kunai_carrier", &Tarrow3::networkKunaiCarrier, FromOwner)
        .accepts(usualLimit, direction, within(FARTHEST_CALL_DISTANCE));
}

namespace {
struct Floor {
    double steepest, snap, support; // slope in radians; distances from the floor in pixels
};
constexpr Floor MINE_FLOOR{9 * DEGREE, 0, 4}, HALL_FLOOR{15 * DEGREE, 2, 8};
} // namespace

// ---- creation and end ----

void Tarrow3::onBuilt() {
    Super::onBuilt();
    add(cooldownManager = make<CooldownManager>());
    rayLeft = child<RayNode>("RayCastLeft");
    rayRight = child<RayNode>("RayCastRight");
    looks.onBuilt();
    predictor = child<KunaiTrajectoryPredictor>("KunaiTrajectoryPredictor");
    aimIndicator = child<Node2D>("AimIndicator");
    chainManager = child<ResourceChainManager>("ResourceChainManager");
    chainManager->carrier = this;
    chainManager->hook = getChainSpawnNode();
    // Points to the jumper's own list, so the manager works on the same loads and needs no copy
    // kept up to date.
    chainManager->loads = &carriedCarryables;
    chainManager->caught.connect(this, &Tarrow3::dropCarry);
}

void Tarrow3::onEnter() {
    Super::onEnter();
    // Can only switch the mode on, so a dummy that got it in asMovementDummy keeps it.
    loadoutClimbingMode |= StageManager->isInLoadout() || StageManager->isInDeviceSelection();
}

void Tarrow3::init() {
    Super::init();
    unfocusUsable();
    unfocusCarryable();
    Style->init(this);
    for (auto lesson : {"tarrow3_intro", "tarrow3_carry", "tarrow3_mining", "tarrow3_jumping",
                        "tarrow3_pickup", "tarrow3_rope", "tarrow3_shuriken"})
        Level->addTutorial(this, lesson, playerId);
}

void Tarrow3::asMovementDummy() {
    Super::asMovementDummy();
    loadoutClimbingMode = true;
}

void Tarrow3::startTeleportation(Node* source, double duration, Vec2 fromPos, Vec2 goalPos,
                                 bool allowCarryableTeleportation, bool allowLargeDropTeleportation) {
    Super::startTeleportation(source, duration, fromPos, goalPos, allowCarryableTeleportation,
                              allowLargeDropTeleportation);
    looks.disappear();
}

// Resets the jumper's motion while it sits, is teleported or is held by something.
void Tarrow3::rest() {
    // The other peers get `motion` from the playing one, so only that one lets go of the hook.
    if (isPlayedHere()) hook.clearHook();
    hook.show(0);
    if (predictor) predictor->hide();
    if (aimIndicator) aimIndicator->setOpacity(0);
    if (drillClimbActive) exitDrillClimb();
    resetJumps();
    setVelocity({});
    // Set after exitDrillClimb and resetJumps, so the jumper ends up in the air whatever gait they
    // leave.
    motion.gait = Gait::Air, motion.leap = Leap::None;
    justPressedUp = false;
    wallJumpInputLockTimer = wallSlideBlockTimer = 0;
    airIgnoreInputUntilRelease = airReleaseDecelActive = lastAirHadInput = false;
    lastAirInputDirection = lastAirVelocityDirection = 0;
    looks.rest();
}

// ---- actions ----

Vec2 Tarrow3::effectiveMoveInput() const { return wallJumpInputLockTimer > 0 ? Vec2() : moveDirectionInput; }

bool Tarrow3::hasMeaningfulFocus() const {
    // A focussed load of type "resource" doesn't count by itself.
    return drillClimbActive || focussedUsable ||
           (focussedCarryable && focussedCarryable->carryableType != "resource");
}

bool Tarrow3::useHold() {
    if (!canAct()) return false;
    if (drillClimbActive) return true;
    Node* owner = focussedUsable ? focussedUsable->parent() : nullptr;
    // The usable is a child of the thing that is ridden, so the parent is asked whether it carries
    // this jumper.
    if (auto driller = as<Ridden>(owner); driller && driller->carries(this)) enterDrillClimb(owner);
    // The base class still gets its turn after mounting; the second operand reports success even
    // if it found nothing to do.
    return Super::useHold() || drillClimbActive;
}

// ---- each step ----

// True if the last move touched a floor that is still there.
bool Tarrow3::isGrounded() const {
    // Other peers don't run the movement, so they rely on the gait they received.
    if (!isPlayedHere()) return motion.gait == Gait::Ground;
    // isOnFloor remembers the last move; testMove checks that there is still a floor within 4
    // pixels, or 8 in the hall.
    return isOnFloor() && testMove({0, (isInsideKolv ? HALL_FLOOR : MINE_FLOOR).support});
}

void Tarrow3::physicsStep(double dt) {
    // Saved before the base class runs, which may change it; the carrier is deployed only in the
    // step of entry.
    bool wasInside = isInsideKolv;
    Super::physicsStep(dt);
    if (killed) return;
    if (isInsideKolv && !wasInside && !isInsideStation) autoDeployCarrierOnKolvEntry();
    const Floor& floor = isInsideKolv ? HALL_FLOOR : MINE_FLOOR;
    // Chosen anew in each step, as the jumper can pass between mine and hall.
    floorAngle = floor.steepest, floorSnap = floor.snap;
    bool isBuffed = bonus(".tarrow.speedbuff") > 0 || bonus(".tarrow.drillbuff") > 0;
    buffedSprite->setVisible(isBuffed && !isInsideStation);
    looks.showStar();
    if (disabled || isInsideStation) {
        rest();
        return updateCarry(dt); // the loads still follow a jumper that sits or is teleported
    }

    updateInteractables();
    if (!loadoutClimbingMode) {
        automaticPickup();
        updateCarry(dt);
        if (autoShoot) handleAutoKunaiReady();
    }
    if (isPlayedHere()) {
        // Counted down before the movement, so the step in which the lock runs out already obeys
        // the stick.
        wallJumpInputLockTimer = std::max(0.0, wallJumpInputLockTimer - dt);
        tarrowMovement(dt);
    }
    // Hook and looks come after the movement, to show the place reached in this step.
    hook.show(dt);
    looks.show(dt);
    if (loadoutClimbingMode || drillClimbActive) return;
    updateTrajectoryPrediction();
    updateAimIndicator(dt);
}
