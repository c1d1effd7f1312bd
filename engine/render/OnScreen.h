// Knows whether any view on this machine shows its rectangle of the world.
#pragma once
#include "engine/math/Rect.h"
#include "engine/scene/Node2D.h"

class OnScreen : public Node2D {
    NODE(OnScreen, Node2D)
public:
    Rect area{-10, -10, 20, 20}; // relative to the node
    bool isOnScreen() const { return seen; }
    Signal<> came, went;

    void advance(double) override;

private:
    List areaNumbers() const { return {area.position.x, area.position.y, area.size.x, area.size.y}; }
    void setAreaNumbers(List numbers);
    bool seen = false;
};
