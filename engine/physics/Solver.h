// The bodies that push one another. Box2D does the work; out here all is in pixels and seconds.
#pragma once
#include "engine/physics/RigidBody.h"
#include <memory>

struct Presence;
class Physics;
class b2Fixture;

class Solver {
public:
    Solver();
    ~Solver();

    void build(Presence& p); // its solid anew: other shapes, frozen, released
    bool isAsBuilt(const Presence& p) const;
    void remove(Presence& p);
    void place(Presence& p); // code moved it
    void filter(Presence& p);
    void surface(Presence& p);
    void letSleep(Presence& p);

    // Before the solver, the solver, and what became of the body: did it move?
    void prepare(Presence& p, const Physics& world, double dt);
    void run(double dt);
    bool read(Presence& p);

    // Nothing moves, and nothing has happened that could change it: such a step needs no solver.
    bool isStill() const { return still; }
    // Nor does it need one if code has moved bodies, but none of them meets another: they go where they
    // belong. True if there were any.
    bool moveFreely();
    void stir() { still = false; }

    std::vector<Contact> contacts(const Presence& p) const;

    // One side of a tile; those before and after make the wall smooth.
    b2Fixture* addSide(Body& tile, Vec2 before, Vec2 from, Vec2 to, Vec2 after);
    void removeSide(b2Fixture* side);

private:
    struct World;
    bool pushes(const Presence& p) const;

    std::unique_ptr<World> world;
    std::vector<Presence*> driven; // code has moved them since the last step
    bool still = false;
};
