// Something that can be picked up in the mine and carried: ore, finds, eggs, bombs, gadgets. The host
// simulates the body; every client has a frozen copy that follows it. The host decides who gets it:
//
//   Level->drops->networkPickup(carryable, playerId);    // if the host agrees, each peer then calls:
//
//   void Tarrow1::onAttached(Carryable* carryable) {     // each kind of Tarrow carries in its own way
//       carryable->addPhysicsOverride({.creator = this, .linearDamp = 2, .angularDamp = 2});
//   }                                                    // freeCarry(this) removes the override again
#pragma once
#include "content/shared/Carrier.h"
#include "content/shared/CarryablePhysicsOverride.h"
#include "engine/physics/RigidBody.h"
#include "systems/data/SaveRecord.h"
#include "systems/network/PositionBuffer.h"
#include <optional>

class CarryInfluence;

class Carryable : public RigidBody, public Saveable {
    NODE(Carryable, RigidBody)
public:
    // ---- settings of the scene ----
    std::string type; // "iron", "relic" ... as in DROP_SCENES
    // "resource", "gadget" ...; a held pick-up key only takes more of the same type
    std::string carryableType;
    double additionalSlowdown = 0; // share of its speed that a carrier loses; several carriers divide it
    bool canTeleport = false;      // teleports together with its Tarrow
    double carryInfluenceSize = 1;
    bool hasClock = false; // `tick` is called in each step, also while the body rests
    // `focusSprite` is visible while a Tarrow would take this body next, `carrySprite` while it is carried.
    Node2D *focusSprite = nullptr, *carrySprite = nullptr;

    // ---- identity ----
    int UID = -1;         // 0 to 65535, the same on all peers
    bool isLocal = false; // exists only on this peer
    const std::string& teamId() const { return team; }
    virtual void setTeam(const std::string& teamId) { team = teamId; }
    // A property of its team, such as ".extractor.units"; 0 if there is none.
    double value(std::string_view key) const;

    // ---- carriers, in the order in which they took the drop ----
    std::vector<Weak<Carrier>> carriedBy;
    std::string lastCarriedPlayerId;
    void setCarriedBy(Carrier* carrier);
    void freeCarry(Carrier* carrier);
    void freeByPlayerId(std::string_view playerId); // for a player whose Tarrow is gone
    bool isCarried() const { return carrierCount() > 0; }
    bool isCarriedBy(const Carrier* carrier) const;
    int carrierCount() const;
    virtual void onCarried(Carrier* /*first*/) {}
    virtual void onDropped(Carrier* /*last*/) {} // null if that carrier no longer exists

    // ---- focus: carriers that would take the drop next. Each call of focusCarry adds an entry ----
    std::vector<Weak<Carrier>> inFocusArea;
    bool focussed = false;
    void focusCarry(Carrier* carrier);
    void unfocusCarry(Carrier* carrier);
    void updateFocus();
    virtual bool canFocusCarry(std::string_view /*teamId*/ = "") const { return !independent; }

    // `independent`: floats home by itself. `deactivated`: can't be taken any more.
    // `isAutoTransported`: is in a lift.
    bool independent = false, deactivated = false, isAutoTransported = false;
    void setIndependent(bool value);

    // ---- physics: the newest override wins, and the body's own values count where there is none ----
    std::vector<CarryablePhysicsOverride> physicsOverrides;
    void addPhysicsOverride(CarryablePhysicsOverride layer);
    void removePhysicsOverride(const Object* creator);
    void teleport(Vec2 to);
    void ensurePhysicsProcessed();
    bool isSimulatedHere() const;
    Signal<> woke; // emitted when the sleeping body wakes up

    // ---- the pull of the second Tarrow and of its bundles ----
    CarryInfluence* getOrCreateCarryInfluence(Node* carrier);
    CarryInfluence* getCarryInfluence() const { return carryInfluence; }
    bool hasCarryInfluence() const { return carryInfluence; }
    void dissolveCarryInfluence();

    // ---- messages between peers: see DropSynchronizer.h ----
    Signal<Bytes> dropEvent;        // emit it on the host: calls onDropEvent on all peers
    Signal<int, Bytes> dropMessage; // emit it for one peer: calls onDropMessage there
    virtual void onDropEvent(const Bytes&) {}
    virtual void onDropMessage(int /*senderPeerId*/, const Bytes&) {}
    Bytes getInitialData() const; // the state for a peer that joins; may be empty
    void setInitialData(const Bytes& data);

    // ---- time, on every peer: fuses, sleep, growth. See `hasClock` ----
    virtual void tick(double /*dt*/) {} // called only if `hasClock` is set, and not in a pause

    // ---- on a client: following the host ----
    PositionBuffer positionBuffer;
    bool forceHide = false; // hidden by a goblin, even while positions arrive
    void applySyncData(int64_t tick, Vec2 position, double rotation, Vec2 velocity, int totalDrops);
    // Hides a copy that is far from this machine's players: the host sends no news of it, and the drop may
    // lie elsewhere by now.
    void hideIfUnseen();

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;
    void onSleepChanged() override;

protected:
    bool followsHost = true; // false: this peer animates its own copy

private:
    friend class CarryInfluence;
    bool needsSteps() const; // false for resting drops, until something happens to them
    void applyOverrides();
    void forget(const std::function<bool(const Object&)>& isGone);
    void follow(double dt);
    void moveAgain();
    bool isSyncing() const;
    bool isNearLocalTarrow() const;

    std::string team;
    Weak<CarryInfluence> carryInfluence;
    int stepsAwake = 0, stepsUntilRest = 0;
};
