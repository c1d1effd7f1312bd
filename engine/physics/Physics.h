// The physics of a program. There is one world, however many views show it.
#pragma once
#include "engine/physics/Ray.h"
#include "engine/scene/Program.h"
#include <span>

class Space;

class Physics : public Room {
public:
    Physics();
    ~Physics() override;

    // ---- gravity and damping for all rigid bodies, unless an Area replaces them ----
    double gravityStrength = 98; // pixels a second, each second
    Vec2 gravityDirection = Vec2::DOWN;
    double linearDamping = 0, angularDamping = 0; // added to the damping of each body
    Vec2 gravity() const { return gravityDirection * gravityStrength; }
    // Data files use numbers for these settings: 1 strength and 2 direction of gravity, 3 linear and 4
    // angular damping.
    bool setByNumber(int number, const Value& value);

    // The game's names for layers, which scene files may use instead of numbers.
    std::span<const std::pair<std::string_view, int>> layerNames;

    // ---- searches, allowed at any time ----
    Hit cast(const Ray& ray);
    std::vector<Collider*> overlapping(const Ray& ball, size_t most = SIZE_MAX); // a ball at the ray's start

    void beforeStep(double dt) override;
    void solve(double dt) override;
    Space& space() { return *inner; } // only for the classes of engine/physics

private:
    std::unique_ptr<Space> inner;
};
inline Physics& physics() { return Program::current->room<Physics>(); }
