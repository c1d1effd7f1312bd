// The climber. It can't fly: it runs, jumps, jumps again in the air, clings to rock, slides down it and kicks
// off. What it does each step is told by its gait.
//
// Its player's peer moves it. The others are told its place and its `motion`, and show them (Tarrow3Looks).
// What its hook does with it stands in Tarrow3Hook.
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

    // ---- how it stands ----
    bool _is_grounded() const;
    static constexpr double MAX_CARRY_LINE_LENGTH = 150; // pixels between two of its loads
    static constexpr double SEEN_WITHIN = 150; // pixels of where it is: other peers see it a little late
    static constexpr double GRAVITY = 400, MAX_FALL_SPEED = 200; // in pixels and seconds
    static constexpr double AIR_INPUT_DEADZONE = 0.1;            // a stick that is pushed less steers nowhere
    double currentSpeed() const override { return MAX_FALL_SPEED; }
    Vec2 _effective_move_input() const; // none right after it has kicked off a wall
    int wallSlideDirection() const { return motion.wallSlideDirection(); }
    Hit seenAside(int side) const;
    bool jumpAscending = false;       // it still gains height by the key
    int jumpCount = 0;                // since it last stood or clung to something
    bool loadoutClimbingMode = false; // in the rooms before a run it climbs freely
    CooldownManager* cooldownManager = nullptr;

    // ---- what its player does ----
    bool useHold() override;
    bool has_meaningful_focus() const override;

    // ---- its blades, see Tarrow3Throwing.cpp. Every peer flies its own copy of them ----
    void onThrowPressed() override;
    void throwShuriken() override;
    void startAutoShoot() override;
    bool deploySingleCarrier() override;
    void askForSonar(Vec2i middle); // what a ring finds there, all shall see
    bool isReady(std::string_view cooldown) const;

    // ---- its load, see Tarrow3Carrying.cpp ----
    ResourceChainManager* chainManager = nullptr;
    void attachCarry(Carryable* carryable) override;
    void passOn(Carryable* load);                   // to a carrier of its own, here alone
    bool arrangeLoad(const std::vector<int>& uids); // true once all of these hang on it, in this order
    size_t freePlaces() const;

    // ---- its hook, see Tarrow3Climbing.cpp ----
    Node2D* getChainSpawnNode() const override { return child<Node2D>("ChainSpawnPivot"); }
    void throwHook() override;
    void releaseHookInput() override;
    void enableHookDetach() override { hook._allowHookDetach = true; }
    void disableHookDetach() override { hook._allowHookDetach = false; }
    void autoHookHang() override;
    bool chainActive() const { return motion.isOnChain(); }
    // What the hook tells it: from now on it is pulled; it flies on as it was; it may jump anew; it has landed.
    void attach_to_chain();
    void detach_from_chain();
    void resetJumps();
    void checkGrounded();

    // ---- its life ----
    void init() override;
    void as_movement_dummy() override;
    void startTeleportation(Node* source, double duration, Vec2 fromPos, Vec2 goalPos,
                            bool allowCarryableTeleportation, bool allowLargeDropTeleportation) override;
    void onBuilt() override;
    void onEnter() override;
    void physicsStep(double dt) override;

protected:
    // It carries as many things as its player's upgrades allow; without any nothing gets its focus.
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
    void _update_jump_state(bool grounded, double dt);
    void falling(bool grounded, double dt);
    double fallSpeed(double speed, bool grounded, double dt);
    double runSpeed(double speed, bool grounded, double dt);
    void _attempt_jump();
    void _start_jump();
    void leap(Leap kind, Vec2 speed);
    void startGrace();

    // ---- on walls, see Tarrow3Walls.cpp ----
    int inputSide() const;
    bool _is_touching_wall(int side) const;
    bool _is_at_wall_corner(int side) const;
    bool _handle_wall_slide(bool grounded, double dt); // true: it slides
    void _enter_wall_slide(int side);
    void _exit_wall_slide();
    void _apply_wall_slide_motion(int side, double dt);
    bool _apply_corner_climb(int side, double dt);
    double slideLimit() const;
    int _predict_wall_jump_direction() const;
    void _perform_wall_jump(int side);

    // ---- where nothing pulls it down, see Tarrow3Climbing.cpp ----
    void _handle_loadout_climbing(double dt);
    void _enter_drill_climb(Node* driller);
    void _handle_drill_climb(double dt);
    void _exit_drill_climb();
    bool swingOnChain(double dt); // true: the chain moves it
    bool _attempt_chain_jump();

    // ---- blades ----
    bool checkGenCanThrow() const;
    void throwKunai(bool charged);
    void networkThrowKunai(bool charged, Vec2 aim, Vec2 start);
    void handleThrowAnim(Vec2 aim, bool isStar);
    void networkThrowAnim(Vec2 aim);
    void revealBySonar(Vec2i middle);
    bool reachesByBlade(Vec2i cell) const;
    void _handle_auto_kunai_ready();
    void _update_trajectory_prediction();
    void _update_aim_indicator(double dt);
    void onShowTarrowAimIndicatorChanged() override;

    // ---- load ----
    void automaticPickup();
    void updateCarry(double dt);
    double dropLost();
    void _throwCarryable(Carryable* carryable);
    std::vector<int> _build_carrier_group() const;
    void deployKunaiCarrier();
    void network_kunai_carrier(std::vector<int> uids, Vec2 aim, Vec2 start); // on the host
    void _auto_deploy_carrier_on_kolv_entry();

    double jumpHoldTimer = 0;       // seconds since it jumped
    double firstJumpGraceTimer = 0; // seconds in which it may still jump as if from the ground
    double wallJumpInputLockTimer = 0, wallSlideBlockTimer = 0, wallSlideActiveTimer = 0;
    bool cornerClimbActive = false; // it no longer holds on, but pulls
    bool airIgnoreInputUntilRelease = false, airReleaseDecelActive = false, lastAirHadInput = false;
    int lastAirInputDirection = 0, lastAirVelocityDirection = 0;
    Weak<Node> _drill_climb_ref; // a Ridden

    KunaiTrajectoryPredictor* predictor = nullptr;
    Node2D* aimIndicator = nullptr;
    bool handsOver = false;
    RayNode *rayLeft = nullptr, *rayRight = nullptr;
};
