// What the room knows of a body or area while it takes part: its pieces in the world, ready for questions.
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

struct Piece { // a shape, or a part of one that bends inward
    Convex own, placed;
    Rect bounds;
    bool outlined; // the solver takes the outline around all of them instead, if the body is fixed
};

// What a shape adds, seen from the body with its scale.
void addPieces(const Form& form, const Transform& place, std::vector<Piece>& pieces,
               std::vector<std::vector<Vec2>>& outlines);

struct Presence {
    Presence(Collider& node, Space& space);

    Collider& node;
    Space& space;
    RigidBody* const rigid; // what it is; none if it is something else
    Area* const area;
    const Collider::Kind kind;

    std::vector<Piece> pieces;
    Rect box;             // around them
    Index::Entry listing; // where the index has it
    b2Body* solid = nullptr;

    std::vector<std::vector<Vec2>> outlines;

    Transform world; // where it stands, and the same without its scale
    Transform spot;
    double turned = 0; // its angle there
    double lean = 0;   // by how much more than its own rotation
    Transform stretch; // its scale in the world, which is part of the pieces
    bool newForm = true, newSpot = true, newSolid = true, listed = false; // what the next refresh has to do
    bool driven = false;                                                  // code moved it, and it pushes

    // For the screen: where it came from in the step in which it last moved.
    Vec2 from, at;
    double fromAngle = 0, angle = 0;
    uint64_t movedIn = 0, cameIn;
    void glide(Vec2 to, double toAngle);

    // What takes it along: the body or area right above it, else the branch of the tree that it stands on.
    Presence* carrier = nullptr;
    Branch* branch = nullptr;
    std::vector<Presence*> riders; // whom it takes along itself
    bool moved = false;            // and they have yet to follow

    uint64_t number = 0;   // in order of coming
    bool watching = false; // an area that looks out, or still lists somebody
    size_t slot = 0;       // in the roster
};
