#pragma once
#include "content/tarrow/TarrowInputProcessor.h"

// Passes the keys for picking up and dropping on to the fifth Tarrow. It ignores them, as it carries nothing.
class Tarrow5InputProcessor : public TarrowInputProcessor {
    NODE(Tarrow5InputProcessor, TarrowInputProcessor)
public:
    void clearInput() override;

protected:
    void tarrowButtonEvent(const InputEvent& event, bool handled) override;
    void holdKeys(double dt) override;

private:
    RepeatingKey pickup{0.25, 0.06}, drop{0.25, 0.05};
};
