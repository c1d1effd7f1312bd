// The one world of touch that all views show.
#pragma once
#include "engine/physics/Ray.h"
#include "engine/scene/Program.h"

class Space;

class Physics : public Room {
public:
    Physics();
    ~Physics() override;

    // ---- the space: for all rigid bodies, where no area says otherwise ----
    double gravityStrength = 98; // pixels a second, each second
    Vec2 gravityDirection = Vec2::DOWN;
    double linearDamping = 0, angularDamping = 0; // added to the body's own
    Vec2 gravity() const { return gravityDirection * gravityStrength; }
    // As data files name them: 1 strength and 2 direction of gravity, 3 linear and 4 angular damping.
    bool setByNumber(int number, const Value& value);

    // ---- questions, allowed at any time ----
    Hit cast(const Ray& ray);
    std::vector<Collider*> overlapping(const Ray& ball, size_t most = SIZE_MAX); // with the ball at its start

    void beforeStep(double dt) override;
    void solve(double dt) override;
    Space& space() { return *inner; } // for the bodies themselves

private:
    std::unique_ptr<Space> inner;
};
inline Physics& physics() { return Program::current->room<Physics>(); }
