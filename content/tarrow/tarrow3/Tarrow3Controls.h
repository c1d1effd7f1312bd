// What the keys of the climber do.
#pragma once

struct Tarrow3Controls {
    virtual ~Tarrow3Controls() = default;
    bool drillClimbActive = false;                  // it climbs by its drill
    bool justPressedUp = false, pressingUp = false; // the jump key; it takes the first back itself
    bool pressingThrow = false, autoShoot = false;

    virtual void throwHook() = 0;
    virtual void releaseHookInput() = 0;
    virtual void enableHookDetach() = 0;
    virtual void disableHookDetach() = 0;
    virtual void onThrowPressed() = 0;
    virtual void throwShuriken() = 0;
    virtual void startAutoShoot() = 0;
    virtual bool deploySingleCarrier() = 0;        // true if one went off
    virtual bool has_meaningful_focus() const = 0; // the use key has something better to do than the others
};
