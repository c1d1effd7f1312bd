// The inner side of Physics: keeps all bodies and areas, their places, and what is inside each area.
#pragma once
#include "engine/physics/Index.h"
#include "engine/physics/Presence.h"
#include "engine/physics/Roster.h"
#include "engine/physics/Solver.h"
#include "engine/physics/TileGrid.h"

class Physics;
class RayNode;

// Bodies and areas with the same parent node. They move along with it, except for rigid bodies that aren't
// frozen.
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
    void missed(Collider& node); // areas that contained the node signal that it has left
    void watch(Presence& area);  // the area begins to detect

    // Changes are only noted; the next search or step applies them all at once.
    void formChanged(Presence& p) { p.newForm = true, wait(p); }
    void spotChanged(Presence& p) { p.newSpot = true, wait(p); }
    void kindChanged(Presence& p) { p.newSolid = true, wait(p); }
    void layersChanged(Presence& p);
    void lookAgain() { quiet = false; } // areas must look again: something may have entered or left
    void refresh();

    void castRays();
    void step(double dt);
    std::vector<Contact> contacts(const Presence& p);

    // Runs `call` for each convex piece in the box that may stop the body.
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
    void board(Presence& p); // finds what moves this collider along, see Presence::carrier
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
    Roster<Presence> movers;         // bodies that may move by themselves or push others
    std::vector<Presence*> lookouts; // areas that detect, in order of arrival
    bool quiet = false;              // nothing has moved since the areas last looked
    std::vector<Presence*> moved;    // moved colliders whose riders have yet to follow
    std::vector<std::unique_ptr<Branch>> branches;
    uint64_t comings = 0;
    uint64_t restChanges = 0; // RestChanges::count when it was last checked which bodies stand still
    std::vector<Presence*> waiting;
    std::vector<Collider*> found;
    uint32_t looks = 0;
    const Node* lastParent = nullptr; // `lastOuter` is its place: most bodies share a parent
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
