// The fourth Kolv's shredder: ore shrinks away in it.
#pragma once
#include "content/kolv/shredder/Shredder.h"

class Shredder4 : public Shredder {
    NODE(Shredder4, Shredder)
public:
    void processDrop(Drop& drop) override;
};
