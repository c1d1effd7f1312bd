// The ways that a player knows in the mine, and how long they take: through open cells, and through rock that
// must be drilled, but never through dark cells. A Tarrow that doesn't fly falls, jumps, and climbs where
// there is a wall.
//   Ways ways(*map, from, {.speed = 90, .strength = 2, .pause = 0.35});
//   for (auto& [cell, seconds] : ways.all()) ...
//   Vec2i next = ways.nextStepTo(cell, from);
#pragma once
#include "engine/math/Hash.h"
#include "engine/math/Vec2.h"
#include <unordered_map>
#include <vector>

class Map;

struct Drill {
    double speed;    // pixels a second
    double strength; // damage of a hit
    double pause;    // seconds from hit to hit
    bool flies = true;
};

class Ways {
public:
    static constexpr double NEVER = 1e9;
    Ways(const Map& map, Vec2i from, const Drill& drill);

    // seconds to each cell that can be reached
    const std::unordered_map<Vec2i, double>& all() const { return times; }
    double to(Vec2i cell) const;
    // The next step to a cell, also from a place further along the way. Returns `here` if the way leads
    // elsewhere.
    Vec2i nextStepTo(Vec2i cell, Vec2i here) const;
    std::vector<Vec2i> stepsTo(Vec2i cell) const; // all steps, the last one into `cell`
    static bool isKnown(const Map& map, Vec2i cell);
    // dark cells that would become visible if this one were open
    static int darkNeighbours(const Map& map, Vec2i cell);

private:
    double effort(Vec2i cell) const; // seconds to get into the cell
    bool isOpen(Vec2i cell) const;
    bool hasHold(Vec2i cell) const; // true if there is a floor or a wall to hold on to
    int leapTo(Vec2i cell, Vec2i from) const;
    const Map& map;
    const Vec2i from;
    const Drill drill;
    std::unordered_map<Vec2i, double> times;
    std::unordered_map<Vec2i, int> leaps; // cells without a hold that a leap to this cell crosses
    std::unordered_map<Vec2i, Vec2i> cameFrom;
};
