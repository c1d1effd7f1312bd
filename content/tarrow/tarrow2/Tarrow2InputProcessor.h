// The sphere shooter's keys: one key shoots spheres, another one collects ore. Each has a short and a long
// press.
#pragma once
#include "content/tarrow/TarrowInputProcessor.h"

class Tarrow2InputProcessor : public TarrowInputProcessor {
    NODE(Tarrow2InputProcessor, TarrowInputProcessor)
public:
    void becameLeaf() override;
    void clearInput() override;

protected:
    void tarrowButtonEvent(const InputEvent& event, bool handled) override;
    void holdKeys(double dt) override;

private:
    RepeatingKey ball{RepeatingKey::ONCE, RepeatingKey::ONCE},
        collect{RepeatingKey::ONCE, RepeatingKey::ONCE};
};
