// Finds paths for a team's goblins through the present mine. After changes the mine is read again when a path
// is needed, but not several times within a moment.
#pragma once
#include "content/tarrow/tarrow4/goblins/SurfacePathfinding.h"
#include <map>
#include <optional>

class Goblin;
class GoblinBurrow;

class GoblinNavigator {
public:
    static constexpr double REACH = 400; // longest path from a hole to a task, in pixels
    using Ways = SurfacePathfinding::Ways;

    const SurfacePathfinding& surfaces();
    void rebuildSoon() { isStale = true; }
    void forget() { lastRebuild = LONG_AGO; } // called for a new mine
    // Holes whose vines are part of the graph. `Goblins` sets them.
    std::vector<GoblinBurrow*> holes{};
    // True once paths contain the hole and its vine, a moment after it was dug.
    bool knows(const GoblinBurrow& hole);
    const Ways& waysFrom(const GoblinBurrow& hole); // paths to all places in reach
    Ways waysFrom(const Goblin& goblin, double longest = REACH);
    int surfaceAt(Vec2 position);

    static int down();                // 1, or -1 in worlds with inverse gravity
    static bool isSolid(Vec2i cell);  // a tile that has had its last hit counts as open
    bool bears(const PathNode& node); // whether rock or a vine still supports a goblin there
    // The position of a goblin on this surface.
    static Vec2 standing(const PathNode& node);

private:
    SurfacePathfinding graph;
    std::map<const GoblinBurrow*, Ways> waysOfHoles; // paths from each hole in the present graph
    bool isStale = true;
    static constexpr int64_t LONG_AGO = -1'000'000;
    int64_t lastRebuild = LONG_AGO; // milliseconds
};
