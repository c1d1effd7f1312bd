/*
 * Keeps a body's surface values and the bodies it ignores, and passes on only real changes.
 */
#include "engine/physics/Body.h"
#include "engine/physics/Space.h"
#include <algorithm>

REGISTER(Body, c) {
    c.field("friction", &Body::friction, &Body::setFriction).field("bounce", &Body::bounce, &Body::setBounce);
}
REGISTER(FixedBody, c) {}

void Body::setFriction(double friction) {
    if (std::exchange(ownFriction, friction) != friction) onSurfaceChanged();
}
void Body::setBounce(double share) {
    if (std::exchange(ownBounce, share) != share) onSurfaceChanged();
}
void Body::onSurfaceChanged() {
    if (present()) present()->space.solver.surface(*present());
}

void Body::ignore(Body* other, bool on) {
    if (!other || ignores(other) == on) return;
    // Both bodies store the other's id, so either of them can be asked. An id, unlike a pointer,
    // can't dangle once a body is freed. Each body then reports a change of layers, as the pairs
    // that may touch have changed.
    for (auto [body, id] : {std::pair(this, other->id()), std::pair(other, id())}) {
        if (on)
            body->ignored.push_back(id);
        else
            std::erase(body->ignored, id);
        body->onLayersChanged();
    }
}
bool Body::ignores(const Body* other) const {
    return !ignored.empty() && std::ranges::find(ignored, other->id()) != ignored.end();
}
