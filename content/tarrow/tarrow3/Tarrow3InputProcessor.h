// The jumper's keys: jump, rope, throw, pick up. The throw key has four actions: a tap, a double tap, and
// each of them held.
#pragma once
#include "content/tarrow/TarrowInputProcessor.h"

struct Tarrow3Controls;

class Tarrow3InputProcessor : public TarrowInputProcessor {
    NODE(Tarrow3InputProcessor, TarrowInputProcessor)
public:
    static constexpr double DOUBLE_TAP_SECONDS = 0.1; // between two taps

    void becameLeaf() override;
    void notLeaf() override;
    void clearInput() override;
    void setShowMouse() override;
    bool buttonEvent(const InputEvent& event) override;

protected:
    void tarrowButtonEvent(const InputEvent& event, bool handled) override;
    std::string_view useAction(const InputEvent& event) const override;
    void holdUse(double dt) override;
    void holdKeys(double dt) override;

private:
    void climb(Tarrow3Controls& jumper, const InputEvent& event);
    void jump(Tarrow3Controls& jumper, const InputEvent& event) const;
    void pressThrow(Tarrow3Controls& jumper, bool usesFirst);
    void releaseThrow(Tarrow3Controls& jumper, bool usesFirst);
    void stopThrowing(Tarrow3Controls& jumper);
    void pickupEvent(const InputEvent& event, bool handled);

    RepeatingKey pickup{0.3, 0.06}, throwing{RepeatingKey::ONCE, RepeatingKey::ONCE};
    bool isDoubleTap = false, isPickupBlocked = false;
    double deployIn = -1; // seconds until a carrier is sent off; below 0: none
};
