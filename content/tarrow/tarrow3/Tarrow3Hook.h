// The climber's hook on its chain: it flies out, and where it holds, it pulls. There the climber hangs, swings
// and climbs, until it lets go or leaps off.
//
// Its player's peer decides all of that. The others are told how it stands (`Tarrow3::motion`), and `show` it.
#pragma once
#include "content/tarrow/tarrow3/BladeFlight.h"

class HookKunai;
class Tarrow3;
struct Tarrow3Motion;

class Tarrow3Hook {
public:
    explicit Tarrow3Hook(Tarrow3& climber);

    bool _allowHookDetach = true; // its player has the keys
    void launch(Vec2 aim);
    void clear_hook();                    // whatever it does; the climber flies on as it was
    void fly(double dt);                  // also watches whether what it sticks in still holds
    void _update_chain_motion(double dt); // moves the climber that is on it
    int climbs() const;                   // -1: the climber goes up its chain, 1: down
    void _update_hook_camera(double dt);
    void show(double dt); // on every peer alike

private:
    void bePulled(double dt);
    bool _check_chain_stuck(double dt);
    void beginToHang();
    void hang(double dt);
    int adjust_hang_length(double dt); // the way in which it has changed
    Vec2 _calculate_chain_rod_velocity(double dt, int climb) const;
    Vec2 _calculate_chain_slack_velocity(double dt) const;
    Vec2 fromHook() const; // to the climber
    bool isAroundEdge() const;

    Tarrow3& climber;
    Tarrow3Motion& motion;
    BladeFlight flight;
    Weak<Collider> wall; // it sticks in
    Vec2 wallPlace;
    double hangLength = 0, chainGravityVelocity = 0, chainStuckTimer = 0, previousChainDistance = 0;
    Vec2 _hookCameraPositionOffset;
    double _hookCameraRamp = 0;
    Weak<HookKunai> picture;
};
