// One glow around all ore that is pulled or on its way in a bundle: what lies close together is seen as one.
#pragma once
#include "engine/render/Drawn.h"
#include <vector>

class Carryable;

class BundleResourceTracker : public Drawn {
    NODE(BundleResourceTracker, Drawn)
public:
    static void ensure(); // behind the drops of the present mine
    void physicsStep(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    struct TrackedResource {
        Weak<Carryable> carryable;
        double strength = 0; // seconds; above 4 it is steady
    };
    std::vector<TrackedResource> tracked;
};
