// Finds paths through a graph of points, such as the open cells of a mine. Searching changes nothing, so
// several threads may search one graph at once.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>
#include <unordered_map>
#include <vector>

class AStar {
public:
    using Id = int64_t; // any number, chosen by the caller

    Id nextId() const { return next; } // an unused id
    // Going to a point costs the edge's cost times the weight of the point. An old point with this id is
    // replaced and loses its edges.
    void add(Id id, Vec2 position, double weight = 1);
    void remove(Id id);
    void clear() { *this = AStar(); }
    bool has(Id id) const { return slots.contains(id); }
    size_t size() const { return slots.size(); }
    void block(Id id, bool blocked = true); // no path enters a blocked point; its edges are kept

    // Joins two points in both directions; ignores unknown ids. Joining them again changes the cost.
    void join(Id a, Id b); // the cost is their distance
    void join(Id a, Id b, double cost);
    void part(Id a, Id b);
    bool joined(Id a, Id b) const;

    // The cheapest path, both ends included; empty if there is none. Going to a point should cost at least
    // the distance: otherwise the search may miss a cheap detour.
    std::vector<Vec2> path(Id from, Id to) const;
    std::vector<Id> pathIds(Id from, Id to) const;

private:
    using Slot = uint32_t; // index into `points`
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
