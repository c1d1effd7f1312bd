// The room behind Physics: who takes part, where they stand, who lies in which area.
#pragma once
#include "engine/physics/Index.h"
#include "engine/physics/Presence.h"
#include "engine/physics/Roster.h"
#include "engine/physics/Solver.h"
#include "engine/physics/TileGrid.h"

class Physics;
class RayNode;

// Bodies and areas side by side below one node, which may move them all.
struct Branch {
    const Node2D* top;
    Transform place;
    std::vector<Presence*> members;
};

class Space {
public:
    explicit Space(const Physics& settings) : settings(settings) {}

    void enter(Collider& node);
    void leave(Collider& node);
    void missed(Collider& node); // areas that list it tell that it left
    void watch(Presence& area);  // it looks out from now on

    // Changes wait for the next question or step, so that many of them cost one.
    void formChanged(Presence& p) { p.newForm = true, wait(p); }
    void spotChanged(Presence& p) { p.newSpot = true, wait(p); }
    void kindChanged(Presence& p) { p.newSolid = true, wait(p); }
    void layersChanged(Presence& p);
    void lookAgain() { quiet = false; } // something is there for areas that was not in the last step
    void refresh();

    void castRays();
    void step(double dt);
    std::vector<Contact> contacts(const Presence& p);

    // Each convex piece of what may stop the body in there.
    template <class Call> void obstacles(const Rect& box, const Body& body, Call call);

    Index index;
    Solver solver;
    std::vector<TileGrid*> grids;
    std::vector<RayNode*> rays;

private:
    struct Event;

    void wait(Presence& p);
    const Transform& outerOf(const Node2D& node);
    Transform worldOf(const Node2D& node);
    void place(Presence& p, const Transform& wanted, bool anew);
    void shape(Presence& p);
    void spread(Presence& p);
    void board(Presence& p); // finds what takes it along
    void alight(Presence& p);
    void noteMove(Presence& p);
    void followParents();
    void follow(Presence& p);

    void moveBodies(double dt);
    void freeFromRock(Presence& p);
    void tellBodies();
    void watchAreas();
    void compare(Area& area, const Presence& p, std::vector<Event>& events);
    void look(Area& area, const Presence& p);
    void tellLeft(Area& area, Collider& who);

    const Physics& settings;
    Roster<Presence> movers;         // what may move by itself or push others
    std::vector<Presence*> lookouts; // areas that watch, in order of coming
    bool quiet = false;              // all that they could see is as it was
    std::vector<Presence*> moved;    // those with riders
    std::vector<std::unique_ptr<Branch>> branches;
    uint64_t comings = 0;
    std::vector<Presence*> waiting;
    std::vector<Collider*> found;
    uint32_t looks = 0;
    const Node* lastParent = nullptr; // most bodies stand side by side below one node
    Transform lastOuter;
};

template <class Call> void Space::obstacles(const Rect& box, const Body& body, Call call) {
    auto stops = [&](const Collider& other) {
        return body.mask() & other.layers() && &other != &body && other.kind() != Collider::Kind::Area &&
               !body.ignores(static_cast<const Body*>(&other));
    };
    index.within(box, body.mask(), [&](Presence& p) {
        if (!stops(p.node)) return;
        for (auto& piece : p.pieces)
            if (piece.bounds.intersects(box)) call(static_cast<Body&>(p.node), piece.placed);
    });
    for (TileGrid* grid : grids)
        grid->within(box, [&](TileBody& tile, const Convex& square) {
            if (stops(tile)) call(tile, square);
        });
}
