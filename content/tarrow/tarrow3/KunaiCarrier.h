// A heavy blade that carries a jumper's loads home, into the lift, or to a wall, where it waits for the next
// jumper. The host moves it, and sends its whole state to the others after each change.
#pragma once
#include "content/shared/Carryable.h"
#include "content/shared/Lender.h"

class Area;
class Kolv;
class Lift;
class ResourceChainManager;
class Sound;
class Sprite;
class Tarrow3;

class KunaiCarrier : public Carryable, public Carrier, public Lender {
    NODE(KunaiCarrier, Carryable)
public:
    enum class State : uint8_t { Flying, OnRock, OnLoad, Homeward, Unloading, Lifting };

    // Throws a carrier with these loads of the jumper, on all peers; called on the host.
    static void launch(Tarrow3& from, const std::vector<int>& uids, Vec2 aim, Vec2 start);

    State state = State::Flying;
    std::string playerId;
    std::vector<Weak<Carryable>> carriedCarryables; // in the order in which they hang
    bool isSurfaceAnchored() const { return state == State::OnRock || state == State::OnLoad; }
    // Drones may take the last load in the row once the carrier is stuck.
    bool canDroneDetachCarryable(const Carryable* load) const override;

    std::string carryingTeam() const override { return teamId(); }
    void dropCarryInternal(Carryable* load) override;
    bool yieldsToTarrows() const override { return isSurfaceAnchored(); }
    bool canFocusCarry(std::string_view = "") const override { return false; }

    void onDropEvent(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void onLeave() override;
    void tick(double dt) override;

private:
    void tell();
    void takeLoads(double dt);
    void show();
    void dress();
    void burn(bool isRocket);

    // ---- on the host ----
    void decide(double dt);
    void fly();
    void fallOn();
    void strike(const Vec2& from);
    void rest(State next, Vec2 place);
    void watchAnchor();
    bool followLoad();
    void meet(Body* body);
    void serve(Tarrow3& jumper);

    // ---- unloading, see KunaiCarrierDocks.cpp ----
    bool reachHome();
    bool reachLift();
    Kolv* home() const;
    void unload(double dt);
    void releaseNext(bool isLate);

    std::vector<uint16_t> uids; // UIDs of its loads, which may not exist here yet
    double patience = 0;        // seconds left to wait for its loads
    Vec2 launchDirection, restingPlace, anchorOffset;
    double rocketSpeed = 0; // 0: without a rocket
    double angle = 0;
    Vec2i anchorCell;
    bool onTile = false, isRestored = false;
    uint16_t anchorUid = 0;
    double untilNext = 0, waited = 0;
    std::optional<Vec2> lastPos;

    State shown = State::Flying;
    Sprite* sprite = nullptr;
    std::string ribbon;       // id of its colour, such as "color0"
    Node2D* flames = nullptr; // flames of the rocket
    Sound *throwResources = nullptr, *rocketSound = nullptr;
    ResourceChainManager* chainManager = nullptr;
};
