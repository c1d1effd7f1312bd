// The third Tarrow, a jumper. It can't fly: it runs, jumps, jumps again in the air, clings to rock, slides
// down and kicks off. `motion.gait` says what it is doing.
//
// Its player's peer moves it. The others get its position and its `motion`, and show them (Tarrow3Looks).
// Tarrow3Hook handles its hook.
#pragma once
#include "content/tarrow/HangsOn.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow3/Tarrow3Controls.h"
#include "content/tarrow/tarrow3/Tarrow3Hook.h"
#include "content/tarrow/tarrow3/Tarrow3Looks.h"
#include "content/tarrow/tarrow3/Tarrow3Motion.h"
#include "systems/data/Data.h"

class CooldownManager;
class KunaiTrajectoryPredictor;
class ResourceChainManager;
struct Ridden;

class Tarrow3 : public Tarrow, public Tarrow3Controls, public HangsOn {
    NODE(Tarrow3, Tarrow)
public:
    using Motion = Tarrow3Motion;
    using Gait = Motion::Gait;
    using Leap = Motion::Leap;
    using HookState = Motion::HookState;
    Motion motion;
    Tarrow3Hook hook{*this};
    Tarrow3Looks looks{*this};
    double setting(std::string_view name) const { return Data->real(playerId, name); }
    double bonus(std::string_view name) const { return Data->ofOr(playerId, name, 0).real(); }

    // ---- state ----
    bool isGrounded() const;
    static constexpr double MAX_CARRY_LINE_LENGTH = 150; // pixels from one load to the next, or to the jumper
    // A call may name a place this far from the jumper, which may have moved on since the call was sent.
    static constexpr double FARTHEST_CALL_DISTANCE = 150;
    static constexpr double GRAVITY = 400, MAX_FALL_SPEED = 200; // in pixels and seconds
    static constexpr double AIR_INPUT_DEADZONE = 0.1;            // a weaker push of the stick doesn't steer
    double currentSpeed() const override { return MAX_FALL_SPEED; }
    Vec2 effectiveMoveInput() const; // the stick; zero right after a kick off a wall
    int wallSlideDirection() const { return motion.wallSlideDirection(); }
    Hit seenAside(int side) const;
    bool jumpAscending = false;       // the held jump key still lifts it
    int jumpCount = 0;                // jumps since it last stood or clung to something; a fall counts as one
    bool loadoutClimbingMode = false; // in the rooms before a run it climbs without falling
    CooldownManager* cooldownManager = nullptr;

    // ---- actions ----
    bool useHold() override;
    bool hasMeaningfulFocus() const override;

    // ---- blades, see Tarrow3Throwing.cpp: every peer moves its own copies ----
    void onThrowPressed() override;
    void throwShuriken() override;
    void startAutoShoot() override;
    bool deploySingleCarrier() override;
    void askForSonar(Vec2i middle); // asks the host to reveal what a sonar ring finds, for all players
    bool isReady(std::string_view cooldown) const;

    // ---- loads, see Tarrow3Carrying.cpp ----
    ResourceChainManager* chainManager = nullptr;
    void passOn(Carryable* load); // lets go of a load without effects, because a carrier takes it
    bool arrangeLoad(const std::vector<int>& uids); // sorts the loads; true once all of these hang here
    size_t freePlaces() const;

    // ---- its hook, see Tarrow3Climbing.cpp ----
    Node2D* getChainSpawnNode() const override { return child<Node2D>("ChainSpawnPivot"); }
    void throwHook() override;
    void releaseHookInput() override;
    void enableHookDetach() override { hook.allowHookDetach = true; }
    void disableHookDetach() override { hook.allowHookDetach = false; }
    void autoHookHang() override;
    bool chainActive() const { return motion.isOnChain(); }
    // These are also called by `hook`.
    void attachToChain();   // the chain begins to pull
    void detachFromChain(); // the chain ends, and the jumper flies on
    void resetJumps();
    void checkGrounded(); // ends the flight if the jumper stands on a floor

    // ---- creation and end ----
    void init() override;
    void asMovementDummy() override;
    void startTeleportation(Node* source, double duration, Vec2 fromPos, Vec2 goalPos,
                            bool allowCarryableTeleportation, bool allowLargeDropTeleportation) override;
    void onBuilt() override;
    void onEnter() override;
    void physicsStep(double dt) override;

protected:
    bool canCarry(const Carryable& carryable) const override;
    double carryReach() const override { return 30; }
    bool hasFreeHands() const override { return freePlaces() > 0; }
    void onAttached(Carryable* carryable) override;
    void onDetached(Carryable* carryable) override;
    void disableEffects() override { rest(); }
    void enableEffects() override;

private:
    void rest();

    // ---- on the ground and in the air, see Tarrow3Moving.cpp ----
    void tarrowMovement(double dt);
    void updateJumpState(bool grounded, double dt);
    void falling(bool grounded, double dt);
    double fallSpeed(double speed, bool grounded, double dt);
    double runSpeed(double speed, bool grounded, double dt);
    void attemptJump();
    void startJump();
    void leap(Leap kind, Vec2 speed);
    void startGrace();

    // ---- on walls, see Tarrow3Walls.cpp ----
    int inputSide() const;
    bool isTouchingWall(int side) const;
    bool isAtWallCorner(int side) const;
    bool handleWallSlide(bool grounded, double dt); // true while it slides
    void enterWallSlide(int side);
    void exitWallSlide();
    void applyWallSlideMotion(int side, double dt);
    bool applyCornerClimb(int side, double dt);
    double slideLimit() const;
    int predictWallJumpDirection() const;
    void performWallJump(int side);

    // ---- motion without gravity, see Tarrow3Climbing.cpp ----
    void handleLoadoutClimbing(double dt);
    void enterDrillClimb(Node* driller);
    void handleDrillClimb(double dt);
    void exitDrillClimb();
    bool swingOnChain(double dt); // true if the chain moves it
    bool attemptChainJump();

    // ---- blades ----
    bool hasStar() const;
    bool checkGenCanThrow() const;
    void throwKunai(bool charged);
    void networkThrowKunai(bool charged, Vec2 aim, Vec2 start);
    void handleThrowAnim(Vec2 aim, bool isStar);
    void networkThrowAnim(Vec2 aim);
    void revealBySonar(Vec2i middle);
    bool reachesByBlade(Vec2i cell) const;
    void handleAutoKunaiReady();
    void updateTrajectoryPrediction();
    void updateAimIndicator(double dt);
    void onShowTarrowAimIndicatorChanged() override;

    // ---- load ----
    void automaticPickup();
    void updateCarry(double dt);
    double dropLost();
    void throwCarryable(Carryable* carryable);
    std::vector<int> buildCarrierGroup() const;
    void deployKunaiCarrier();
    void networkKunaiCarrier(std::vector<int> uids, Vec2 aim, Vec2 start); // called on the host
    void autoDeployCarrierOnKolvEntry();

    double jumpHoldTimer = 0;       // seconds since it jumped
    double firstJumpGraceTimer = 0; // seconds left to jump as if from the ground, after walking off an edge
    double wallJumpInputLockTimer = 0, wallSlideBlockTimer = 0, wallSlideActiveTimer = 0;
    bool cornerClimbActive = false; // true while the jumper pulls itself up over an edge
    bool airIgnoreInputUntilRelease = false, airReleaseDecelActive = false, lastAirHadInput = false;
    int lastAirInputDirection = 0, lastAirVelocityDirection = 0;
    Weak<Node> drillClimbRef; // the thing on which the jumper rides: a Ridden

    KunaiTrajectoryPredictor* predictor = nullptr;
    Node2D* aimIndicator = nullptr;
    bool handsOver = false; // true in `passOn`, which shows no effects
    RayNode *rayLeft = nullptr, *rayRight = nullptr;
};
