// The fourth Tarrow's keys: one key uses and picks up things, another one drops them or punches a hole for
// goblins. Steering against rock digs.
#pragma once
#include "content/tarrow/TarrowInputProcessor.h"

struct Tarrow4Controls;

class Tarrow4InputProcessor : public TarrowInputProcessor {
    NODE(Tarrow4InputProcessor, TarrowInputProcessor)
public:
    void becameLeaf() override;
    void notLeaf() override;
    void clearInput() override;
    void setShowMouse() override;
    void onInputMethodChanged() override;

protected:
    void tarrowButtonEvent(const InputEvent& event, bool handled) override;
    void holdKeys(double dt) override;
    Vec2 readMoveDirection() const override;

private:
    void pressDrop(Tarrow4Controls& digger);
    void releaseDrop(bool handled);
    void stopHolePunch();
    void keepMining(Tarrow4Controls& digger) const;
    void tryMining(Tarrow4Controls& digger, double dt) const;

    RepeatingKey pickup{0.3, 0.06}, drop{0.25, 0.05};
    bool isPickupBlocked = false, isPunching = false;
};
