// A ray as a node, which moves and turns with its parent. It is cast at the start of each step: after a new
// aim call castNow(), or wait a step. It passes through the body or area that it belongs to.
#pragma once
#include "engine/physics/Ray.h"

class RayNode : public Node2D {
    NODE(RayNode, Node2D)
public:
    Vec2 target{0, 50}; // the ray's end, relative to the node
    uint32_t mask = 1;
    bool bodies = true, areas = false, fromInside = false;
    std::vector<uint64_t> except; // ids of other colliders that it passes through

    bool isOff() const { return off; }
    void setOff(bool off);
    Hit castNow(); // casts the ray, even while it is off

    // The last hit; its object is nullptr once that was deleted.
    Hit hit() const;
    Collider* object() const { return seen; }
    Vec2 point() const { return last.point; }
    Vec2 normal() const { return last.normal; }

protected:
    void onPresence() override;

private:
    LayerSet maskSet() const { return {mask}; }
    void setMaskSet(LayerSet layers) { mask = layers.bits; }
    Ray ray;
    Hit last;
    Weak<Collider> seen;
    bool off = false;
};
