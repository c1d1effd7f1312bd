/*
 * Places a node along the curve of its parent Path. Only the distance in pixels is stored; the
 * share is worked out from it and the curve's length.
 */
#include "engine/scene/Path.h"

REGISTER(Path, c) { c.field("curve", &Path::curve); }
REGISTER(PathFollower, c) {
    c.field("turns", &PathFollower::turns)
        .field("progress", &PathFollower::progress, &PathFollower::setProgress)
        .field("share", &PathFollower::share, &PathFollower::setShare);
}

CurveShape CurveShape::fromValue(const Value& value) {
    CurveShape curve;
    for (auto& entry : value.list()) {
        List parts = entry.list();
        // A number in front means a bare point. [[-300, 0], [-20, 0]] is a point with handle in
        // (-20, 0) and a zero handle out.
        if (!parts.empty() && !parts[0].isNumber())
            curve.add({parts[0].vec2(), parts.size() > 1 ? parts[1].vec2() : Vec2(),
                       parts.size() > 2 ? parts[2].vec2() : Vec2()});
        else
            curve.add({entry.vec2()});
    }
    return curve;
}

void PathFollower::setProgress(double pixels) {
    auto path = dynamic_cast<Path*>(parent());
    // Kept even without a Path as parent; the node then doesn't move.
    distance = pixels;
    if (!path) return;
    setPosition(path->curve->at(distance));
    if (turns) setRotation(path->curve->direction(distance).angle());
}
double PathFollower::share() const {
    auto path = dynamic_cast<Path*>(parent());
    double length = path ? path->curve->length() : 0;
    return length > 0 ? distance / length : 0;
}
void PathFollower::setShare(double share) {
    if (auto path = dynamic_cast<Path*>(parent())) setProgress(share * path->curve->length());
}
