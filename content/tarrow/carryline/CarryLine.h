// The line from a carrier, such as a Tarrow, to a drop that it tows. It disappears with either of them.
#pragma once
#include "engine/render/Line.h"

class Carryable;

class CarryLine : public Line {
    NODE(CarryLine, Line)
public:
    void connect(Node2D* carrier, Carryable* load);
    Carryable* load() const { return towed; }
    void onReady() override;
    void frame(double dt) override;

private:
    Vec2 hook() const;
    Weak<Node2D> carrier;
    Weak<Carryable> towed;
};
