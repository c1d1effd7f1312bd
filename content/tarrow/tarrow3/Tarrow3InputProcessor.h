// The jumper's keys: jump, rope, throw, pick up. The throw key has three actions: held, it throws blades; a
// double tap throws the big star; a tap sends the loads home or throws a find.
#pragma once
#include "content/tarrow/TarrowInputProcessor.h"

struct Tarrow3Controls;

class Tarrow3InputProcessor : public TarrowInputProcessor {
    NODE(Tarrow3InputProcessor, TarrowInputProcessor)
public:
    static constexpr double DOUBLE_TAP_SECONDS = 0.1; // the longest pause between two taps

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
