// What a player knows of the mine, and how long it takes to get anywhere: through open cells, and through
// rock that it has to drill. What nobody has seen yet leads nowhere. Who doesn't fly falls, jumps, and climbs
// where there is a wall.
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

    const std::unordered_map<Vec2i, double>& all() const { return times; } // that can be reached
    double to(Vec2i cell) const;
    // On the way to that cell, also from further along it. `here` itself if the way leads elsewhere.
    Vec2i nextStepTo(Vec2i cell, Vec2i here) const;
    std::vector<Vec2i> stepsTo(Vec2i cell) const; // that one last
    static bool isKnown(const Map& map, Vec2i cell);
    static int darkNeighbours(const Map& map, Vec2i cell); // that a hole there would show

private:
    double effort(Vec2i cell) const; // to get into it
    bool isOpen(Vec2i cell) const;
    bool hasHold(Vec2i cell) const; // a floor, or a wall
    int leapTo(Vec2i cell, Vec2i from) const;
    const Map& map;
    const Vec2i from;
    const Drill drill;
    std::unordered_map<Vec2i, double> times;
    std::unordered_map<Vec2i, int> leaps; // cells without hold up to there, in one leap
    std::unordered_map<Vec2i, Vec2i> cameFrom;
};
