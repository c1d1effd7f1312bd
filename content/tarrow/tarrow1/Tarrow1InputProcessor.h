// The flying driller's keys: pick up and drop. A player may bind both to one key; the game then decides at
// each press which of them is meant.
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
    bool isCombined = false; // one key picks up and drops
    Mode mode = Mode::Open;
};
