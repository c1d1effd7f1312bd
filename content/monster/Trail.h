// A way along the ground to a team's Kolv. It begins out of sight, so what rules count along it begins where
// players see it: 560 px from the Kolv.
//   Trail trail = Trail::find("team1", "walk_large", "left", index);
//   setPosition(trail.at(trail.share(0.6)));
#pragma once
#include "engine/scene/Path.h"
#include <cstdint>

struct Trail {
    Weak<Path> path;
    double seen = 0; // pixels along it

    // By its number among those for a kind of walk on a side. Empty if there is none, or no Kolv.
    static Trail find(std::string_view teamId, std::string_view moveType, std::string_view side,
                      int64_t number);
    explicit operator bool() const { return bool(path); }
    double length() const { return path ? path->curve->length() : 0; }
    // 0 where it is seen, 1 at its end.
    double share(double part) const { return seen + part * (length() - seen); }
    Vec2 at(double distance) const {
        return path ? path->curve->at(distance) + path->globalPosition() : Vec2();
    }
    double nearest(Vec2 place) const { // distance along it
        return path ? path->curve->nearestDistance(place - path->globalPosition()) : 0;
    }
};
