// A ray that belongs to a node and turns with it. Each step begins with a new look, so a new aim shows
// a step later; castNow() answers at once. It passes through the body or area that it is a part of.
#pragma once
#include "engine/physics/Ray.h"

class RayNode : public Node2D {
    NODE(RayNode, Node2D)
public:
    Vec2 target{0, 50}; // its end, in its own frame
    uint32_t mask = 1;
    bool bodies = true, areas = false, fromInside = false;
    std::vector<uint64_t> except; // ids of what else it passes through

    bool isOff() const { return off; }
    void setOff(bool off);
    Hit castNow(); // also while it is off

    // What it saw last; no object any more once that has ended.
    Hit hit() const;
    Collider* object() const { return seen; }
    Vec2 point() const { return last.point; }
    Vec2 normal() const { return last.normal; }

protected:
    void onPresence() override;

private:
    std::vector<int> maskNumbers() const { return layerNumbers(mask); }
    void setMaskNumbers(std::vector<int> layers) { mask = layerBits(layers); }
    Ray ray;
    Hit last;
    Weak<Collider> seen;
    bool off = false;
};
