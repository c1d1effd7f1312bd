// The third Kolv's shredder, a drain: ore sinks into it with a splash.
#pragma once
#include "content/kolv/shredder/Shredder.h"

class Shredder3 : public Shredder {
    NODE(Shredder3, Shredder)
public:
    void processDrop(Drop& drop) override;
    void showIntake() override;
};
