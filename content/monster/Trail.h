// A path along the ground to a team's Kolv. It begins out of sight. A rule such as "stops after 60% of its
// path" counts only the visible part, which begins 560 pixels from the Kolv.
//   Trail trail = Trail::find("team1", "walk_large", "left", index);
//   setPosition(trail.at(trail.share(0.6)));
#pragma once
#include "engine/scene/Path.h"
#include <cstdint>

struct Trail {
    Weak<Path> path;
    double seen = 0; // pixels along the path at which it becomes visible

    // Finds a path by its index among those for a kind of motion on one side. Empty if there is no such path,
    // or no Kolv.
    static Trail find(std::string_view teamId, std::string_view moveType, std::string_view side,
                      int64_t number);
    explicit operator bool() const { return bool(path); }
    double length() const { return path ? path->curve->length() : 0; }
    // Converts a share of the visible part to a distance along the path: 0 is where it becomes visible, 1 its
    // end.
    double share(double part) const { return seen + part * (length() - seen); }
    Vec2 at(double distance) const {
        return path ? path->curve->at(distance) + path->globalPosition() : Vec2();
    }
    double nearest(Vec2 place) const { // distance along the path to the point nearest to `place`
        return path ? path->curve->nearestDistance(place - path->globalPosition()) : 0;
    }
};
