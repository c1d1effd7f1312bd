// The actions of the jumper's keys.
#pragma once

struct Tarrow3Controls {
    virtual ~Tarrow3Controls() = default;
    bool drillClimbActive = false; // the jumper rides on a side driller
    // State of the jump key; the jumper resets `justPressedUp` itself.
    bool justPressedUp = false, pressingUp = false;
    bool pressingThrow = false, autoShoot = false;

    virtual void throwHook() = 0;
    virtual void releaseHookInput() = 0;
    virtual void enableHookDetach() = 0;
    virtual void disableHookDetach() = 0;
    virtual void onThrowPressed() = 0;
    virtual void throwShuriken() = 0;
    virtual void startAutoShoot() = 0;
    virtual bool deploySingleCarrier() = 0;      // sends ore home or throws a find; false without a load
    virtual bool hasMeaningfulFocus() const = 0; // true if the use key has something to use here
};
