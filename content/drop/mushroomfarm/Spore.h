// A spore from the mushroom farm. Once let go, it covers the first bare tile that it touches with fungus.
#pragma once
#include "content/shared/Carryable.h"

class Spore : public Carryable {
    NODE(Spore, Carryable)
public:
    void onDropEvent(const Bytes& event) override;
    void onReady() override;
    void onDropped(Carrier*) override;
    void tick(double dt) override;
};
