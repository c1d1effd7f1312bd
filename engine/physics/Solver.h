// Moves the bodies that push one another, with Box2D. All numbers outside this class are pixels and seconds.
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

    void build(Presence& p); // makes the Box2D body anew, with the present shapes
    bool isAsBuilt(const Presence& p) const;
    void remove(Presence& p);
    void place(Presence& p); // moves the Box2D body after code has moved the node
    void filter(Presence& p);
    void surface(Presence& p);
    void letSleep(Presence& p);

    // Each step calls `prepare` for each body, `run` once, and `read` for each body, which returns whether it
    // moved.
    void prepare(Presence& p, const Physics& world, double dt);
    void run(double dt);
    bool read(Presence& p);

    // Whether nothing moves and nothing has changed: then the step is skipped.
    bool isStill() const { return still; }
    // Places the bodies that code has moved, without a step, if they push nothing and everything else rests.
    // False if it has placed none.
    bool moveFreely();
    void stir() { still = false; }

    std::vector<Contact> contacts(const Presence& p) const;

    // Adds the side from `from` to `to` of a tile. `before` and `after` are the neighbouring corners of the
    // wall, so that bodies roll smoothly from side to side.
    b2Fixture* addSide(Body& tile, Vec2 before, Vec2 from, Vec2 to, Vec2 after);
    void removeSide(b2Fixture* side);

private:
    struct World;
    bool pushes(const Presence& p) const;

    std::unique_ptr<World> world;
    std::vector<Presence*> driven; // bodies that code has moved since the last step
    bool still = false;
};
