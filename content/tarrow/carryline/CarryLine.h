// The line from a Tarrow to one thing that it tows. It ends with either.
#pragma once
#include "engine/render/Line.h"

class Carryable;
class Tarrow;

class CarryLine : public Line {
    NODE(CarryLine, Line)
public:
    void connect(Tarrow* tarrow, Carryable* load);
    Carryable* load() const { return towed; }
    void onReady() override;
    void frame(double dt) override;

private:
    Vec2 hook() const;
    Weak<Tarrow> tarrow;
    Weak<Carryable> towed;
};
