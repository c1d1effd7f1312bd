// A common halo around all pulled or bundled ore. Halos of neighbouring pieces merge.
#pragma once
#include "engine/render/Drawn.h"
#include <vector>

class Carryable;

class BundleResourceTracker : public Drawn {
    NODE(BundleResourceTracker, Drawn)
public:
    static void ensure(); // creates it behind the mine's drops, if it is missing
    void physicsStep(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    struct TrackedResource {
        Weak<Carryable> carryable;
        double strength = 0; // seconds until the halo is gone, once nothing pulls the ore any more
    };
    std::vector<TrackedResource> tracked;
};
