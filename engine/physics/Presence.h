// What the physics keeps about a body or area in the tree, above all its convex pieces in the world.
#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/Convex.h"
#include "engine/physics/Index.h"
#include <vector>

class Area;
class RigidBody;
class Space;
struct Branch;
struct Form;
class b2Body;

struct Piece { // a convex shape, or a convex part of another shape
    Convex own, placed;
    Rect bounds;
    // True for one of several parts of a polygon. For bodies that don't move by themselves, the solver uses
    // the polygon's outline instead.
    bool outlined;
};

// Adds the pieces and outlines of a shape. `place` leads from the shape to the body and contains its scale.
void addPieces(const Form& form, const Transform& place, std::vector<Piece>& pieces,
               std::vector<std::vector<Vec2>>& outlines);

struct Presence {
    Presence(Collider& node, Space& space);

    Collider& node;
    Space& space;
    // `node` as a RigidBody or as an Area; nullptr if it isn't one.
    RigidBody* const rigid;
    Area* const area;
    const Collider::Kind kind;

    std::vector<Piece> pieces;
    Rect box; // the rectangle around all pieces
    Index::Entry listing;
    b2Body* solid = nullptr;

    std::vector<std::vector<Vec2>> outlines;

    Transform world; // `node`'s global transform; `spot` is the same without the scale
    Transform spot;
    double turned = 0; // the angle of `spot`
    double lean = 0;   // the part of `turned` that comes from nodes above
    Transform stretch; // scale in the world, which the pieces already contain
    // Work for the next refresh. `listed`: the Space knows that there is some.
    bool newForm = true, newSpot = true, newSolid = true, listed = false;
    // True while code moves the collider: it then pushes bodies in its way.
    bool driven = false;

    // For smooth drawing between steps: the collider's places before and after the step in which it last
    // moved.
    Vec2 from, at;
    double fromAngle = 0, angle = 0;
    uint64_t movedIn = 0, cameIn; // numbers of the steps in which it last moved, and entered the tree
    void glide(Vec2 to, double toAngle);

    // What moves this collider along: its parent, if that is a body or area; else the Branch of the parent
    // node, see Space.h.
    Presence* carrier = nullptr;
    Branch* branch = nullptr;
    std::vector<Presence*> riders; // colliders that move along with this one
    bool moved = false;            // true until its riders have followed

    uint64_t number = 0;   // grows with each collider that enters the tree
    bool watching = false; // an area that detects, or still has something inside
    size_t slot = 0;       // index in Space::movers
};
