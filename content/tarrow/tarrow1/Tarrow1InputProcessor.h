// The flying driller's keys for picking up and dropping. A player may bind both actions to one key: then each
// press does what is possible.
#pragma once
#include "content/tarrow/TarrowInputProcessor.h"

class Tarrow1InputProcessor : public TarrowInputProcessor {
    NODE(Tarrow1InputProcessor, TarrowInputProcessor)
public:
    void becameLeaf() override;
    void clearInput() override;

protected:
    void tarrowButtonEvent(const InputEvent& event, bool handled) override;
    void holdKeys(double dt) override;

private:
    enum class Mode { Open, PickUp, Drop };
    void holdPickup();
    void releasePickup(bool handled);

    RepeatingKey pickup{0.25, 0.06}, drop{0.25, 0.05};
    bool isCombined = false; // one key both picks up and drops
    Mode mode = Mode::Open;
};
