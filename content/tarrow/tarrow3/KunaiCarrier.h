// A heavy blade that takes a climber's load along: home, into the lift, or to where it sticks until the next
// climber comes by. The host moves it and decides; the others hear of each change as a whole.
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

    // On the host, for all: with these of what it tows.
    static void launch(Tarrow3& from, const std::vector<int>& uids, Vec2 aim, Vec2 start);

    State state = State::Flying;
    std::string playerId;
    std::vector<Weak<Carryable>> carriedCarryables; // in the order in which they hang
    bool is_surface_anchored() const { return state == State::OnRock || state == State::OnLoad; }
    // The last one in the row, once it has stuck.
    bool canDroneDetachCarryable(const Carryable* load) const override;

    std::string carryingTeam() const override { return teamId(); }
    void _dropCarryInternal(Carryable* load) override;
    bool yieldsToTarrows() const override { return is_surface_anchored(); }
    bool canFocusCarry(std::string_view = "") const override { return false; }

    void on_drop_event(const Bytes& event) override;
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
    void serve(Tarrow3& climber);

    // ---- where it unloads, see KunaiCarrierDocks.cpp ----
    bool reachHome();
    bool reachLift();
    Kolv* home() const;
    void unload(double dt);
    void releaseNext(bool isLate);

    std::vector<uint16_t> uids; // of its loads, which may come later
    double patience = 0;        // seconds left for them
    Vec2 launch_direction, restingPlace, anchorOffset;
    double rocketSpeed = 0; // 0: it falls
    double angle = 0;
    Vec2i anchorCell;
    bool onTile = false, isRestored = false;
    uint16_t anchorUid = 0;
    double untilNext = 0, waited = 0;
    std::optional<Vec2> lastPos;

    State shown = State::Flying;
    Sprite* sprite = nullptr;
    std::string ribbon;       // whose colour it has
    Node2D* flames = nullptr; // of a rocket
    Sound *throwResources = nullptr, *rocketSound = nullptr;
    ResourceChainManager* chainManager = nullptr;
};
