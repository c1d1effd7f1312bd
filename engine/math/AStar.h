// Ways through places that are joined to one another: open tiles of the mine, walls that can be climbed.
// Finding reads only, so several threads may search one graph at once.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>
#include <unordered_map>
#include <vector>

class AStar {
public:
    using Id = int64_t; // any number, given by the game

    Id nextId() const { return next; } // never used before
    // A step costs the edge times the weight of the point it leads to. An old point with this id goes first,
    // and its edges with it.
    void add(Id id, Vec2 position, double weight = 1);
    void remove(Id id);
    void clear() { *this = AStar(); }
    bool has(Id id) const { return slots.contains(id); }
    size_t size() const { return slots.size(); }
    void block(Id id, bool blocked = true); // its edges stay, but nobody steps onto it

    // Both ways; unknown points are left alone. Joining anew changes the cost.
    void join(Id a, Id b); // costs the distance between them
    void join(Id a, Id b, double cost);
    void part(Id a, Id b);
    bool joined(Id a, Id b) const;

    // The cheapest way with both ends in it; empty if there is none. The search heads for the goal as the
    // crow flies, so where steps cost less than their length it may miss a cheap detour.
    std::vector<Vec2> path(Id from, Id to) const;
    std::vector<Id> pathIds(Id from, Id to) const;

private:
    using Slot = uint32_t; // index into points: ids may be far apart
    struct Edge {
        Slot to;
        double cost;
    };
    struct Point {
        Id id;
        Vec2 position;
        double weight;
        bool blocked = false;
        std::vector<Edge> edges = {};
    };
    std::vector<Slot> search(Id from, Id to) const;

    std::vector<Point> points;
    std::vector<Slot> unused;
    std::unordered_map<Id, Slot> slots;
    Id next = 0;
};
