// Whatever can be picked up in the mine and brought somewhere: ore, finds, eggs, bombs, gadgets on their way.
// The host simulates the body; every client has a frozen copy that follows it. Who has it is up to the host:
//
//   Level->drops->network_pickup(carryable, playerId);   // if it agrees, every peer has its Tarrow take it:
//
//   void Tarrow1::_attachCarryInternal(Carryable* carryable) {
//       carryable->addPhysicsOverride({.creator = this, .linear_damp = 2, .angular_damp = 2});
//       carryable->setCarriedBy(this);                   // freeCarry(this) also takes that layer away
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
    std::string type;              // "iron", "relic" ... as in DROP_SCENES
    std::string carryableType;     // "resource", "gadget": holding the key goes on with the same
    double additionalSlowdown = 0; // share of its speed that its carrier loses; several divide it
    bool canTeleport = false;      // along with its Tarrow
    double carryInfluenceSize = 1;
    bool hasClock = false;                                   // `tick` also runs while it rests
    Node2D *focus_sprite = nullptr, *carry_sprite = nullptr; // shown while it can be taken, and while it is

    // ---- who it is ----
    int UID = -1;         // 0 to 4095, the same on all peers
    bool isLocal = false; // it exists on this peer alone
    const std::string& teamId() const { return team; }
    virtual void setTeam(const std::string& teamId) { team = teamId; }
    double value(std::string_view key) const; // of its team: ".extractor.units"; 0 if there is none

    // ---- who has it, in the order in which they took it ----
    std::vector<Weak<Carrier>> carriedBy;
    std::string lastCarriedPlayerId;
    void setCarriedBy(Carrier* carrier);
    void freeCarry(Carrier* carrier);
    void freeByPlayerId(std::string_view playerId); // for a player whose Tarrow is gone
    bool isCarried() const { return carrierCount() > 0; }
    bool isCarriedBy(const Carrier* carrier) const;
    int carrierCount() const;
    virtual void onCarried(Carrier* /*first*/) {}
    virtual void onDropped(Carrier* /*last*/) {} // null if that carrier has ended

    // ---- who would take it next: one entry for each call ----
    std::vector<Weak<Carrier>> inFocusArea;
    bool focussed = false;
    void focusCarry(Carrier* carrier);
    void unfocusCarry(Carrier* carrier);
    void updateFocus();
    virtual bool canFocusCarry(std::string_view /*teamId*/ = "") const { return !independent; }

    // ---- on its own way, or lifted: nobody can take it then ----
    bool independent = false, deactivated = false, isAutoTransported = false;
    void setIndependent(bool value);

    // ---- physics: the layer that came last wins, the body's own lies below all ----
    std::vector<CarryablePhysicsOverride> physicsOverrides;
    void addPhysicsOverride(CarryablePhysicsOverride layer);
    void removePhysicsOverride(const Object* creator);
    void teleport(Vec2 to);
    void ensurePhysicsProcessed();
    bool isSimulatedHere() const;
    Signal<> woke; // it was asleep until now

    // ---- the pull of spheres and bundles ----
    CarryInfluence* getOrCreateCarryInfluence(Node* carrier);
    CarryInfluence* getCarryInfluence() const { return carryInfluence; }
    bool hasCarryInfluence() const { return carryInfluence; }
    void dissolveCarryInfluence();

    // ---- from peer to peer: see DropSynchronizer.h ----
    Signal<Bytes> drop_event;        // on the host: on_drop_event on all peers
    Signal<int, Bytes> drop_message; // to one peer: on_drop_message there
    virtual void on_drop_event(const Bytes&) {}
    virtual void on_drop_message(int /*senderPeerId*/, const Bytes&) {}
    Bytes get_initial_data() const; // what it keeps, for a peer that joins; may be empty
    void set_initial_data(const Bytes& data);

    // ---- on every peer: fuses, sleep, growth. See `hasClock` ----
    virtual void tick(double /*dt*/) {} // in each step, but not in a pause

    // ---- on a client: following the host ----
    PositionBuffer position_buffer;
    bool forceHide = false; // hidden by a goblin, also while positions arrive
    void applySyncData(int64_t tick, Vec2 position, double rotation, Vec2 velocity, int totalDrops);
    void hideIfUnseen(); // a copy that hears nothing from the host may lie elsewhere by now

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;
    void onSleepChanged() override;

protected:
    bool followsHost = true; // false: this peer animates its own copy

private:
    friend class CarryInfluence;
    bool needsSteps() const; // what lies still has none, until something happens to it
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
