/*
 * Keeps the places and shapes of a scene's colliders, drives the Solver and finds out who is
 * inside which area. Changes to a Presence are marked and queued in waiting; refresh then updates
 * its pieces, box, index entry and Box2D body before they are used. A step moves the bodies, takes
 * colliders along with their parents, and then tells bodies and areas what happened. Touches and
 * area events are collected with weak pointers before they are sent, because handlers may remove
 * colliders.
 */
#include "engine/physics/Space.h"
#include "engine/physics/Area.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RayNode.h"
#include "engine/physics/Shape.h"
#include "engine/physics/TileGrid.h"
#include "engine/scene/RestChanges.h"
#include <algorithm>

Presence::Presence(Collider& node, Space& space)
    : node(node), space(space), rigid(as<RigidBody>(&node)), area(as<Area>(&node)), kind(node.kind()),
      at(node.position()), angle(node.rotation()), cameIn(Program::current->steps) {}

// Notes a new place for drawing. A move within a step is shown smoothly; any other move at once.
void Presence::glide(Vec2 to, double toAngle) {
    // The first move in a step notes the old place in from, and later ones leave it alone: moves
    // from 0 to 3 and on to 5 are drawn from 0 to 5. A collider that came in this very step has no
    // earlier place to glide from.
    Program& program = *Program::current;
    if (!program.isStepping() || cameIn == program.steps)
        movedIn = 0;
    else if (std::exchange(movedIn, program.steps) != program.steps)
        from = at, fromAngle = angle;
    at = to, angle = toAngle;
}

// ---- colliders enter and leave ----

void Space::enter(Collider& node) {
    node.presence = std::make_unique<Presence>(node, *this);
    Presence& p = *node.presence;
    // Numbers rise in the order of arrival, which watch uses to sort the areas.
    p.number = ++comings;
    if (p.rigid || p.kind == Collider::Kind::Moved) movers.add(&p);
    if (p.area && p.area->detects()) watch(p);
    board(p);
    wait(p);
}

void Space::leave(Collider& node) {
    // From here on node.presence is null while gone keeps the data until the end. This matters for
    // alight: the riders board again, find no presence at this node, and join a branch instead.
    // Plain pointers to gone must be out of the lists before it is destroyed.
    auto gone = std::move(node.presence);
    if (gone->rigid || gone->kind == Collider::Kind::Moved) movers.remove(gone.get());
    if (gone->watching) std::erase(lookouts, gone.get());
    alight(*gone);
    // Searches from the back. The base of a reverse iterator lies one past its element, so
    // std::next is needed to erase the right one.
    if (gone->listed)
        waiting.erase(std::next(std::find(waiting.rbegin(), waiting.rend(), gone.get())).base());
    if (gone->listing) index.remove(gone->listing);
    solver.remove(*gone);

    // The list is taken out first, so handlers find the area empty. Those whose entry was not yet
    // signalled leave without a signal.
    if (gone->area)
        for (auto& [who, told] : std::exchange(gone->area->inside, {})) {
            --who->watchers;
            if (told) tellLeft(*gone->area, *who);
        }
    missed(node);
}

void Space::missed(Collider& node) {
    // watchers counts the areas that have this collider in their inside list, so 0 saves the
    // search. Code that changes such a list must keep the count right.
    if (node.watchers == 0) return;
    // Handlers may change lookouts and inside, so they run after the loop over these has ended.
    std::vector<Weak<Area>> missing;
    for (Presence* p : lookouts) {
        auto& inside = p->area->inside;
        auto entry = std::ranges::find(inside, &node, &Area::Inside::who);
        if (entry == inside.end()) continue;
        if (entry->told) missing.emplace_back(p->area);
        inside.erase(entry);
        --node.watchers;
    }
    for (auto& area : missing)
        if (area) tellLeft(*area, node);
}

void Space::watch(Presence& p) {
    lookAgain();
    if (std::exchange(p.watching, true)) return;
    // Keeps the areas sorted by arrival, which sets the order of their signals and lets the latest
    // one win in moveBodies.
    lookouts.insert(std::ranges::upper_bound(lookouts, p.number, {}, &Presence::number), &p);
}

// Signals that a collider has left an area, but not while the whole program ends.
void Space::tellLeft(Area& area, Collider& who) {
    if (tree().root()->isDying()) return;
    if (auto other = as<Area>(&who))
        area.areaLeft(other);
    else
        area.bodyLeft(static_cast<Body*>(&who));
}

// ---- places and shapes ----

void Space::wait(Presence& p) {
    if (!std::exchange(p.listed, true)) waiting.push_back(&p);
}

void Space::refresh() {
    if (waiting.empty()) return;
    // outerOf remembers the transform of one parent, which may have moved since the last use.
    lastParent = nullptr;
    // The flag listed stays on until the end of each turn, so the call of wait inside place adds
    // nothing to the list that is being walked. The solid comes after the place, because place may
    // ask for a new one.
    for (Presence* p : waiting) {
        if (p->newForm || p->newSpot) place(*p, worldOf(p->node), p->newForm);
        if (std::exchange(p->newSolid, false)) solver.build(*p);
        p->listed = false;
    }
    waiting.clear();
}

const Transform& Space::outerOf(const Node2D& node) {
    static constexpr Transform NOTHING;
    if (node.standsAlone()) return NOTHING;
    // Neighbours in a list often share a parent, so its global transform is worked out once for
    // them. Loops that rely on this set lastParent to null before they start.
    if (std::exchange(lastParent, node.parent()) != node.parent()) {
        Node2D* above = node.parent() ? node.parent()->as2D() : nullptr;
        lastOuter = above ? above->globalTransform() : Transform();
    }
    return lastOuter;
}
Transform Space::worldOf(const Node2D& node) {
    return node.keepsUpright() ? node.globalTransform() : outerOf(node) * node.transform();
}

// Sets the place of a collider. Its pieces contain the scale, so `spot` only has position and rotation.
void Space::place(Presence& p, const Transform& wanted, bool anew) {
    p.newForm = p.newSpot = false;
    // If `world` stays the same, nothing has to be done. This doesn't hold for rigid bodies, which the solver
    // moves without changing `world`.
    if (!anew && !p.rigid && wanted == p.world && p.lean == p.turned - p.node.rotation()) return;
    bool isPlace = wanted.position.isFinite() && wanted.x.isFinite() && wanted.y.isFinite();
    Transform world = isPlace ? wanted : p.world; // an invalid place (NaN) is ignored
    double turned = world.rotation();
    // Has to be found out before spot and turned get their new values.
    bool moves = !nearly(world.position, p.spot.position) || !nearly(turned, p.turned);
    p.world = world;
    p.turned = turned;
    // The part of the angle that comes from the parents; moveBodies takes it off again. With the
    // parent at 0.5 and the node at 0.2, turned is 0.7 and lean 0.5. If the solver turns the body
    // to 1.0, the node gets 0.5.
    p.lean = turned - p.node.rotation();
    p.spot = Transform(world.position, turned);
    // Takes the rotation out, so that scale and skew remain. Box2D bodies can't be scaled, so a
    // change here needs new shapes and a new body, while a plain move needs just a new place.
    Transform back = Transform({}, -p.turned) * Transform(world.x, world.y, {});
    if (anew || !nearly(back.x, p.stretch.x) || !nearly(back.y, p.stretch.y)) {
        p.stretch = back;
        shape(p);
        p.newSolid = true;
        wait(p);
    } else if (moves)
        solver.place(p);
    spread(p);
    noteMove(p);
}

void Space::layersChanged(Presence& p) {
    // The index takes the layers when an entry is added, so the entry is made anew.
    if (p.listing) {
        index.remove(p.listing);
        p.listing = index.add(p.box, p.node.layers(), p);
    }
    solver.filter(p);
    lookAgain();
}

void Space::spread(Presence& p) {
    lookAgain();
    // The old position tells the index how far the box has moved.
    Vec2 before = p.box.position;
    p.box = {};
    for (size_t i = 0; i < p.pieces.size(); ++i) {
        Piece& piece = p.pieces[i];
        piece.placed = piece.own.placed(p.spot);
        piece.bounds = piece.placed.bounds().grown(0.01); // a margin, as a line would have an empty rectangle
        p.box = i == 0 ? piece.bounds : p.box.merged(piece.bounds);
    }
    // A collider has an entry in the index just while it has pieces.
    bool belongs = !p.pieces.empty();
    if (belongs && p.listing)
        index.move(p.listing, p.box, p.box.position - before);
    else if (belongs)
        p.listing = index.add(p.box, p.node.layers(), p);
    else if (p.listing)
        index.remove(std::exchange(p.listing, {}));
}

void Space::shape(Presence& p) {
    p.pieces.clear();
    p.outlines.clear();
    // Looks at direct children alone. p.stretch must be up to date, as it becomes part of the
    // pieces.
    for (auto& child : p.node.children())
        if (auto shape = as<Shape>(child.get()); shape && shape->isOn())
            addPieces(shape->form(), p.stretch * shape->transform(), p.pieces, p.outlines);
}

// ---- colliders that move with their parents ----

void Space::board(Presence& p) {
    Node2D* above = p.node.parent() ? p.node.parent()->as2D() : nullptr;
    if (!above) return; // no parent can move it
    // A collider as parent reports its own moves through noteMove. For other parents a branch
    // remembers the last transform, which followParents compares in each step; colliders with the
    // same parent share one.
    if (auto carrier = as<Collider>(above); carrier && carrier->presence) {
        p.carrier = carrier->presence.get();
        p.carrier->riders.push_back(&p);
        return;
    }
    auto known = std::ranges::find(branches, above, [](auto& branch) { return branch->top; });
    if (known == branches.end())
        known = branches.insert(known, std::make_unique<Branch>(above, above->globalTransform()));
    p.branch = known->get();
    p.branch->members.push_back(&p);
}

void Space::alight(Presence& p) {
    if (p.carrier) std::erase(p.carrier->riders, &p);
    if (p.branch && std::erase(p.branch->members, &p) && p.branch->members.empty())
        std::erase_if(branches, [&](auto& branch) { return branch.get() == p.branch; });
    if (p.moved) std::erase(moved, &p);
    // The riders still have their parent node, so they look for a new carrier or branch. The list
    // is emptied first, as p no longer carries them.
    for (Presence* rider : std::exchange(p.riders, {})) {
        rider->carrier = nullptr;
        board(*rider);
    }
}

void Space::noteMove(Presence& p) {
    // Without riders nobody needs to follow. The flag keeps a collider from being listed twice.
    if (!p.riders.empty() && !std::exchange(p.moved, true)) moved.push_back(&p);
}

// Moves colliders along with their parents. Only looks at those whose parents have moved, to save time.
void Space::followParents() {
    lastParent = nullptr;
    for (auto& branch : branches) {
        Transform place = branch->top->globalTransform();
        if (std::exchange(branch->place, place) == place) continue;
        for (Presence* p : branch->members) follow(*p);
    }
    // Goes by index because follow may append to moved through place and noteMove, which would
    // break iterators. So a chain of carriers is worked off in one call.
    for (size_t i = 0; i < moved.size(); ++i) { // a collider that moves along may carry others
        moved[i]->moved = false;
        for (Presence* rider : moved[i]->riders) follow(*rider);
    }
    moved.clear();
}

// Moves a collider with its carrier; rigid bodies only while frozen.
void Space::follow(Presence& p) {
    if (p.rigid && !p.rigid->frozen) return;
    if (Transform world = worldOf(p.node); world != p.world) place(p, world, false);
}

// ---- a step ----

// Moves all bodies first and sends the signals afterwards, so that handlers may change anything.
void Space::step(double dt) {
    // Comparing one counter spares a look at the movers in steps where no pause began or ended.
    uint64_t changes = Program::current->room<RestChanges>().count;
    if (std::exchange(restChanges, changes) != changes)
        movers.each([this](Presence& p) {
            if (!solver.isAsBuilt(p)) kindChanged(p);
        });
    refresh();
    for (TileGrid* grid : grids)
        if (grid->raiseWalls(solver)) lookAgain();
    // The order counts: moveFreely clears still if a moved body would push another, and then a
    // full step is needed.
    bool drove = solver.moveFreely(), moves = !solver.isStill();
    // prepare divides by dt, so it must not be 0.
    if (moves && dt > 0) moveBodies(dt);
    followParents();
    refresh();
    // Asks isStill again, as followParents may have placed bodies in the solver.
    if (drove || moves || !solver.isStill()) tellBodies();
    // Handlers may have changed colliders, and the areas must see their new places.
    refresh();
    watchAreas();
}

void Space::moveBodies(double dt) {
    // If a body is in several such areas, the last one in lookouts replaces the others.
    for (Presence* p : lookouts) {
        if (!p->area->changesAir()) continue;
        for (auto& [who, told] : p->area->inside)
            if (auto body = as<RigidBody>(who); body && !body->frozen && !body->asleep)
                body->surroundings = p->area;
    }
    movers.each([&](Presence& p) {
        if (p.solid) solver.prepare(p, settings, dt);
    });
    solver.run(dt);
    lastParent = nullptr;
    movers.each([&](Presence& p) {
        // For kinematic and static bodies read returns false, so p.rigid is set from here on.
        if (!p.solid || !solver.read(p)) return;
        // A pause makes bodies static for Box2D, but leaves out those asleep. They become static here, once
        // something has pushed them.
        if (p.rigid->isStill()) kindChanged(p);
        // Comes before spread and settle, so that box and node get the corrected place.
        freeFromRock(p);
        spread(p);
        Vec2 at = outerOf(p.node).toInner(p.spot.position);
        double angle = p.turned - p.lean;
        p.node.settle(at, angle);
        p.glide(at, angle);
        noteMove(p);
    });
}

// Moves a body out of the rock: the solver can't, as the walls of tiles only stop bodies from outside.
void Space::freeFromRock(Presence& p) {
    for (TileGrid* grid : grids) {
        Vec2 way = grid->wayOut(p.spot.position, p.node.mask());
        if (way == Vec2()) continue;
        p.spot.position += way;
        p.rigid->speed = p.rigid->speed.slide(way.normalized());
        // Without this the Box2D body would stay in the rock, and the next read would bring the
        // old place back.
        solver.place(p);
    }
}

void Space::tellBodies() {
    movers.each([](Presence& p) {
        if (!p.rigid || p.rigid->isStill()) return;
        RigidBody& body = *p.rigid;
        body.tellSleep();
        if (!body.frozen && !body.asleep) body.onSolved();
    });

    // Filled completely before the first touched is called, since that may remove either body.
    std::vector<std::pair<Weak<RigidBody>, Weak<Body>>> touches;
    movers.each([&](Presence& p) {
        if (!p.rigid || !p.rigid->reports || (p.rigid->asleep && !p.rigid->frozen) || p.rigid->isStill())
            return;
        // Holds ids instead of pointers, as a body may be gone by the next comparison. Only bodies
        // that weren't in the previous list are reported; a sleeping body skips this and keeps its
        // list, so waking up doesn't repeat old touches.
        std::vector<uint64_t> now;
        for (Body* other : p.rigid->touching()) {
            now.push_back(other->id());
            if (std::ranges::find(p.rigid->touchedNow, other->id()) == p.rigid->touchedNow.end())
                touches.emplace_back(p.rigid, other);
        }
        p.rigid->touchedNow = std::move(now);
    });
    for (auto& [body, other] : touches)
        if (body && other) body->touched(other);
}

// The contacts of a body. The solver knows none for frozen bodies, so these are searched here.
std::vector<Contact> Space::contacts(const Presence& p) {
    if (!p.rigid->frozen) return solver.contacts(p);
    constexpr double TOUCH_DISTANCE = 0.5;
    std::vector<Contact> found;
    // The box grows by the same distance that counts as a touch, so the search doesn't miss a near
    // shape.
    for (auto& piece : p.pieces)
        obstacles(piece.bounds.grown(TOUCH_DISTANCE), static_cast<Body&>(p.node),
                  [&](Body& other, const Convex& form) {
                      if (Gap gap = gapBetween(piece.placed, form); gap.distance < TOUCH_DISTANCE)
                          found.push_back({&other, touchPoint(piece.placed, form, gap.normal), gap.normal});
                  });
    return found;
}

// ---- areas ----

struct Space::Event {
    Weak<Area> area;
    Weak<Collider> who;
    bool entered;
};

void Space::watchAreas() {
    // Set before the handlers run, so that a change made by one of them can ask for another look
    // in the next step.
    if (std::exchange(quiet, true)) return;
    std::vector<Event> events;
    for (Presence* p : lookouts) compare(*p->area, *p, events);
    // An area that has stopped detecting stays until compare has emptied it, so those inside still
    // get their signal for leaving.
    std::erase_if(lookouts, [](Presence* p) {
        return !(p->watching = p->area->detecting || !p->area->inside.empty());
    });
    for (auto& [area, who, entered] : events) {
        if (!area || !who) continue;
        if (!entered) {
            tellLeft(*area, *who);
            continue;
        }
        // A handler that ran before may have removed this collider from the area.
        auto entry = std::ranges::find(area->inside, who.get(), &Area::Inside::who);
        if (entry == area->inside.end() || std::exchange(entry->told, true)) continue;
        if (auto other = as<Area>(who.get()))
            area->areaEntered(other);
        else
            area->bodyEntered(static_cast<Body*>(who.get()));
    }
}

// Collects who has entered and left an area. No handler may run until this was done for all areas.
void Space::compare(Area& area, const Presence& p, std::vector<Event>& events) {
    found.clear();
    // A fresh number for each look. A collider was found in this look if its seen equals it, so
    // old marks needn't be cleared.
    ++looks;
    if (area.detecting && area.mask()) look(area, p);
    if (found.empty() && area.inside.empty()) return;
    std::erase_if(area.inside, [&](Area::Inside& entry) {
        // Setting seen to 0 marks a collider that was found and was inside already; the loop below
        // then passes over it. One that wasn't found leaves the area, with a signal if its entry
        // was told.
        if (std::exchange(entry.who->seen, 0) == looks) return false;
        --entry.who->watchers;
        if (entry.told) events.push_back({&area, entry.who, false});
        return true;
    });
    // Makes the order of the signals independent of the order in which the index finds colliders.
    std::ranges::sort(found, {}, &Collider::id);
    for (Collider* who : found) {
        if (who->seen != looks) continue; // this collider was inside already
        // Not told yet: watchAreas sets this when it sends the signal.
        area.inside.push_back({who, false});
        ++who->watchers;
        events.push_back({&area, who, true});
    }
}

void Space::look(Area& area, const Presence& p) {
    // The mark keeps a collider from being noted twice when several pieces overlap, and it spares
    // the exact test, which comes last as the costliest.
    auto note = [&](Collider& who, const Convex& mine, const Convex& its) {
        if (who.seen == looks || !(area.mask() & who.layers()) || !overlap(mine, its)) return;
        who.seen = looks;
        found.push_back(&who);
    };
    for (auto& piece : p.pieces) {
        index.within(piece.bounds, area.mask(), [&](Presence& other) {
            if (&other == &p || (other.area && !other.area->detectable)) return;
            for (auto& its : other.pieces)
                if (its.bounds.intersects(piece.bounds)) note(other.node, piece.placed, its.placed);
        });
        // Tiles are searched in their grids, as they have no entry in the index.
        for (TileGrid* grid : grids)
            grid->within(piece.bounds,
                         [&](TileBody& tile, const Convex& square) { note(tile, piece.placed, square); });
    }
}

// ---- rays ----

void Space::castRays() {
    // Rays must meet the colliders at their present places, even if these were changed after the
    // step.
    refresh();
    for (size_t i = 0; i < rays.size(); ++i)
        if (!rays[i]->isOff()) rays[i]->castNow();
}
