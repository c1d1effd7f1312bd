// A seat without a station. Each test that uses it must register it: REGISTER(Stool, c) {}
#pragma once
#include "content/tarrow/Seat.h"
#include "engine/scene/Node2D.h"

struct Stool : Node2D, Seat {
    NODE(Stool, Node2D)
public:
    Vec2 getTarrowPosition() const override { return globalPosition(); }
    void forceTarrowExit() override {}
};
