// The climber. It can't fly: it runs, jumps, jumps again in the air, clings to rock, slides down it and kicks
// off. What it does each step is told by its gait.
//
// Its player's peer moves it. The others are told its place and its gait, and show them: looks, sounds and
// dust follow from these alone, so they are the same everywhere. See Tarrow3Looks.cpp.
#pragma once
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow3/Tarrow3Controls.h"
#include "systems/data/Data.h"

class CooldownManager;
struct Ridden;

class Tarrow3 : public Tarrow, public Tarrow3Controls {
    NODE(Tarrow3, Tarrow)
public:
    enum class Gait : uint8_t { Ground, Air, SlideLeft, SlideRight, PullUpLeft, PullUpRight, Climb, Held };
    enum class Leap : uint8_t { None, First, Second, Third, Fourth, OffWall }; // the last one in this flight
    struct Motion {
        Gait gait = Gait::Air;
        Leap leap = Leap::None;
        uint8_t leaps = 0; // how many it has made, from 0 to 3 and round again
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

    // ---- its tools, see Tarrow3Tools.cpp ----
    Node2D* getChainSpawnNode() const override { return child<Node2D>("ChainSpawnPivot"); }
    void throwHook() override;
    void releaseHookInput() override;
    void enableHookDetach() override;
    void disableHookDetach() override;
    void onThrowPressed() override;
    void throwShuriken() override;
    void startAutoShoot() override;
    bool deploySingleCarrier() override;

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
    void disableEffects() override { rest(); }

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

    // ---- the places of its tools in each step, see Tarrow3Tools.cpp ----
    void _auto_deploy_carrier_on_kolv_entry();
    void automaticPickup();
    void updateCarry();
    void update_chains(double dt);
    void _handle_auto_kunai_ready();
    void leaveHeldDriller();
    bool isThrowing() const; // its body shows a throw
    void _update_hook_camera(double dt);
    bool swingOnChain(double dt); // true: the rope moves it
    void _update_trajectory_prediction();
    void _update_aim_indicator(double dt);

    bool jumpAscending = false;
    double jumpHoldTimer = 0;       // seconds since it jumped
    double firstJumpGraceTimer = 0; // seconds in which it may still jump as if from the ground
    double wallJumpInputLockTimer = 0, wallSlideBlockTimer = 0, wallSlideActiveTimer = 0;
    bool cornerClimbActive = false; // it no longer holds on, but pulls
    bool airIgnoreInputUntilRelease = false, airReleaseDecelActive = false, lastAirHadInput = false;
    int lastAirInputDirection = 0, lastAirVelocityDirection = 0;
    Weak<Node> _drill_climb_ref; // a Ridden

    Motion shown;
    bool lastFacingRight = true, isPausedPlaying = false, fastFalls = false;
    bool landingAnticipationActive = false;
    std::string lastFallAnimation;
    double highest = 0; // of this fall, in the world
    double rattles = 0; // seconds that the star goes on ticking

    RayNode *rayLeft = nullptr, *rayRight = nullptr;
    AnimatedSprite* star = nullptr;
    Particles *starShine = nullptr, *stepDust = nullptr, *wallSlideDust = nullptr;
    Sound *wallSliding = nullptr, *spinSound = nullptr, *moveShurikenSound = nullptr;
};
