// The climber. It can't fly: it runs, jumps, jumps again in the air, clings to rock, slides down it and kicks
// off. What it does each step is told by its gait.
//
// Its player's peer moves it. The others are told its place and its gait, and show them: looks, sounds and
// dust follow from these alone, so they are the same everywhere. See Tarrow3Looks.cpp.
#pragma once
#include "content/tarrow/HangsOn.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow3/BladeFlight.h"
#include "content/tarrow/tarrow3/Tarrow3Controls.h"
#include "systems/data/Data.h"

class CooldownManager;
class HookKunai;
class KunaiTrajectoryPredictor;
class ResourceChainManager;
struct Ridden;

class Tarrow3 : public Tarrow, public Tarrow3Controls, public HangsOn {
    NODE(Tarrow3, Tarrow)
public:
    enum class Gait : uint8_t {
        Ground,
        Air,
        SlideLeft,
        SlideRight,
        PullUpLeft,
        PullUpRight,
        Climb,
        Held,
        Pulled, // by its chain
        Hanging // from it
    };
    enum class Leap : uint8_t { None, First, Second, Third, Fourth, OffWall }; // the last one in this flight
    enum class HookState : uint8_t { Idle, Traveling, Attached };
    struct Motion {
        Gait gait = Gait::Air;
        Leap leap = Leap::None;
        uint8_t leaps = 0;       // how many it has made, from 0 to 3 and round again
        bool facesRight = false; // as it hangs: the others don't know its aim
        HookState hook = HookState::Idle;
        Vec2 hookPlace; // in the world, while there is one
    };
    Motion motion;
    void showFirst() { shown = motion; } // it joined in the middle: what was before makes no sound

    // ---- how it stands ----
    bool _is_grounded() const;
    static constexpr double GRAVITY = 400, MAX_FALL_SPEED = 200; // in pixels and seconds
    static constexpr double TOUCHED = 0.1;                       // a stick that is pushed less steers nowhere
    double currentSpeed() const override { return MAX_FALL_SPEED; }
    int wallSide() const;                            // -1 left, 1 right, 0: it clings to none
    bool isJumping() const { return jumpAscending; } // it still gains height by the key
    int jumpCount = 0;                               // since it last stood or clung to something
    bool loadoutClimbingMode = false;                // in the rooms before a run it climbs freely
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

    // ---- its hook, see Tarrow3Hook.cpp. Its player's peer decides where it holds ----
    Node2D* getChainSpawnNode() const override { return child<Node2D>("ChainSpawnPivot"); }
    void throwHook() override;
    void releaseHookInput() override;
    void enableHookDetach() override { _allowHookDetach = true; }
    void disableHookDetach() override { _allowHookDetach = false; }
    void autoHookHang() override;
    bool chainActive() const { return motion.gait == Gait::Pulled || motion.gait == Gait::Hanging; }

    // ---- its life ----
    void init() override;
    void as_movement_dummy() override;
    void startTeleportation(Node* source, double duration, Vec2 fromPos, Vec2 goalPos,
                            bool allowCarryableTeleportation, bool allowLargeDropTeleportation) override;
    void pauseChanged() override;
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
    double setting(std::string_view name) const { return Data->real(playerId, name); }
    double bonus(std::string_view name) const { return Data->ofOr(playerId, name, 0).real(); }
    Vec2 _effective_move_input() const;
    void rest();

    // ---- on the ground and in the air, see Tarrow3Moving.cpp ----
    void tarrowMovement(double dt);
    void _update_jump_state(bool grounded, double dt);
    void falling(bool grounded, double dt);
    double fallSpeed(double speed, bool grounded, double dt);
    double runSpeed(double speed, bool grounded, double dt);
    void checkGrounded();
    void _attempt_jump();
    void _start_jump();
    void leap(Leap kind, Vec2 speed);
    void resetJumps();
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

    // ---- what one sees and hears, see Tarrow3Looks.cpp ----
    void show(double dt);
    void _apply_facing_hint(double direction);
    void faceFlight();
    std::string sided(std::string_view animation) const;
    bool plays(std::string_view beginning) const;
    void groundAnimation();
    void airAnimation();
    void wallAnimation();
    void climbAnimation();
    void chainAnimation();
    void _update_landing_anticipation();
    std::string _resolve_landing_animation(bool rolls) const;
    void _apply_jump_feedback();
    void land();
    void puff(int way);
    void burst(double strength);
    void onFrame(int frame);
    void playLoops(double dt);
    void hush();
    void showStar();
    void showBuff();

    // ---- blades ----
    bool checkGenCanThrow() const;
    void throwKunai(bool charged);
    void networkThrowKunai(bool charged, Vec2 aim, Vec2 start);
    void handleThrowAnim(Vec2 aim, bool isStar);
    void networkThrowAnim(Vec2 aim);
    bool isThrowing() const; // its body shows a throw
    void revealBySonar(Vec2i middle);
    void _handle_auto_kunai_ready();
    void _update_trajectory_prediction();
    void _update_aim_indicator(double dt);
    void onShowTarrowAimIndicatorChanged() override;

    // ---- load ----
    void automaticPickup();
    void updateCarry(double dt);
    double dropLost();
    void creak(double length);
    void _throwCarryable(Carryable* carryable);
    std::vector<int> _build_carrier_group() const;
    void deployKunaiCarrier();
    void requestCarrier(std::vector<int> uids, Vec2 aim, Vec2 start); // on the host
    void _auto_deploy_carrier_on_kolv_entry();

    // ---- hook ----
    void launchHook(Vec2 aim);
    void flyHook(double dt);
    void clear_hook();            // whatever it does; the climber flies on as it was
    bool swingOnChain(double dt); // true: the rope moves it
    void bePulled(double dt);
    void hang(double dt);
    void beginToHang();
    bool _attempt_chain_jump();
    bool _check_chain_stuck(double dt);
    Vec2 _calculate_chain_rod_velocity(double dt, int climb) const;
    Vec2 _calculate_chain_slack_velocity(double dt) const;
    int chainClimb() const; // -1 up the chain that it hangs from, 1 down
    void _apply_chain_hang_animation();
    void _update_hook_camera(double dt);
    void showHook(double dt);

    bool jumpAscending = false;
    double jumpHoldTimer = 0;       // seconds since it jumped
    double firstJumpGraceTimer = 0; // seconds in which it may still jump as if from the ground
    double wallJumpInputLockTimer = 0, wallSlideBlockTimer = 0, wallSlideActiveTimer = 0;
    bool cornerClimbActive = false; // it no longer holds on, but pulls
    bool airIgnoreInputUntilRelease = false, airReleaseDecelActive = false, lastAirHadInput = false;
    int lastAirInputDirection = 0, lastAirVelocityDirection = 0;
    Weak<Node> _drill_climb_ref; // a Ridden

    BladeFlight hookFlight;
    Weak<Collider> hookWall; // it sticks in
    Vec2 hookWallPlace;
    double hangLength = 0, chainGravityVelocity = 0, chainStuckTimer = 0, chainReached = 0;
    bool _allowHookDetach = true; // its player has the keys
    Vec2 _hookCameraPositionOffset;
    double _hookCameraRamp = 0;

    Motion shown;
    Weak<HookKunai> hook;
    KunaiTrajectoryPredictor* predictor = nullptr;
    Node2D* aimIndicator = nullptr;
    bool handsOver = false;
    bool lastFacingRight = true, isPausedPlaying = false, fastFalls = false;
    bool landingAnticipationActive = false;
    std::string lastFallAnimation;
    double highest = 0; // of this fall, in the world
    double rattles = 0; // seconds that the star goes on ticking

    RayNode *rayLeft = nullptr, *rayRight = nullptr;
    AnimatedSprite* star = nullptr;
    Particles *starShine = nullptr, *stepDust = nullptr, *wallSlideDust = nullptr;
    Sound *wallSliding = nullptr, *spinSound = nullptr, *moveShurikenSound = nullptr;
    Sound *carryLineStretch = nullptr, *carryLineContract = nullptr;
};
