// The jumper's hook on its chain. It flies out, sticks, and pulls the jumper near. Then the jumper hangs,
// swings and climbs on the chain, until it lets go or jumps off.
//
// The machine of its player decides all of that. The others get its state in `Tarrow3::motion`, and `show`
// it.
#pragma once
#include "content/tarrow/tarrow3/BladeFlight.h"

class HookKunai;
class Tarrow3;
struct Tarrow3Motion;

class Tarrow3Hook {
public:
    explicit Tarrow3Hook(Tarrow3& jumper);

    bool allowHookDetach = true; // false while a panel has taken over the keys
    void launch(Vec2 aim);
    void clearHook();                  // removes the hook in any state; the jumper flies on
    void fly(double dt);               // also checks whether the thing that holds the hook still exists
    void updateChainMotion(double dt); // moves the jumper on the chain
    int climbs() const;                // -1: the jumper goes up its chain, 1: down
    void updateHookCamera(double dt);
    void show(double dt); // called on every peer

private:
    void bePulled(double dt);
    bool checkChainStuck(double dt);
    void beginToHang();
    void hang(double dt);
    int adjustHangLength(double dt); // returns 1 if the jumper climbs down, -1 if up, and 0 if neither
    Vec2 calculateChainRodVelocity(double dt, int climb) const;
    Vec2 calculateChainSlackVelocity(double dt) const;
    Vec2 fromHook() const; // vector from the hook to the jumper
    bool isAroundEdge() const;

    Tarrow3& jumper;
    Tarrow3Motion& motion;
    BladeFlight flight;
    Weak<Collider> wall; // the thing that holds the hook
    Vec2 wallPlace;
    double hangLength = 0, chainGravityVelocity = 0, chainStuckTimer = 0, previousChainDistance = 0;
    Vec2 hookCameraPositionOffset;
    double hookCameraRamp = 0;
    Weak<HookKunai> picture;
};
