// The ways of a team's goblins through the mine as it is now. It is looked at anew after changes, once
// somebody asks, and never twice within a moment.
#pragma once
#include "content/tarrow/tarrow4/goblins/SurfacePathfinding.h"
#include <map>
#include <optional>

class Goblin;
class GoblinBurrow;

class GoblinNavigator {
public:
    static constexpr double REACH = 400; // pixels that an errand may lead from a hole
    using Ways = SurfacePathfinding::Ways;

    const SurfacePathfinding& surfaces();
    void rebuildSoon() { isStale = true; }
    void forget() { lastRebuild = LONG_AGO; }       // it is another mine
    std::vector<GoblinBurrow*> holes{};             // whose vines hang in the mine; kept by whoever owns this
    bool knows(const GoblinBurrow& hole);           // and its vine; a moment after it was dug
    const Ways& waysFrom(const GoblinBurrow& hole); // as far as errands lead
    Ways waysFrom(const Goblin& goblin, double longest = REACH);
    int surfaceAt(Vec2 position);

    static int down();                // 1, or -1 in a world that stands on its head
    static bool isSolid(Vec2i cell);  // what has had its last blow counts no more
    bool bears(const PathNode& node); // the rock, or a vine
    // Where a goblin stands that uses this surface: its middle.
    static Vec2 standing(const PathNode& node);

private:
    SurfacePathfinding graph;
    std::map<const GoblinBurrow*, Ways> waysOfHoles; // in this graph
    bool isStale = true;
    static constexpr int64_t LONG_AGO = -1'000'000;
    int64_t lastRebuild = LONG_AGO; // milliseconds
};
