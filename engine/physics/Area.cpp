/*
 * Passes an area's switches on to its space and answers from `inside` who is in it. The methods
 * here only read that list and search nothing themselves.
 */
#include "engine/physics/Area.h"
#include "engine/physics/Space.h"
#include <algorithm>

REGISTER(Area, c) {
    c.field("detects", &Area::detects, &Area::setDetects)
        .field("detectable", &Area::isDetectable, &Area::setDetectable)
        .field("gravity", &Area::gravity)
        .field("linearDamping", &Area::linearDamping)
        .field("angularDamping", &Area::angularDamping)
        .field("replacesGravity", &Area::replacesGravity)
        .field("replacesLinearDamping", &Area::replacesLinearDamping)
        .field("replacesAngularDamping", &Area::replacesAngularDamping);
}

void Area::setDetects(bool on) {
    // The value is stored before the presence is checked, so a switch set outside the physics is
    // kept. Setting the same value again does nothing.
    if (std::exchange(detecting, on) == on || !present()) return;
    on ? present()->space.watch(*present()) : present()->space.lookAgain();
}
void Area::setDetectable(bool on) {
    detectable = on;
    if (present()) present()->space.lookAgain();
}

// The cast relies on each collider that isn't an area being a Body. The list is a copy, so it
// stays the same while `inside` changes.
std::vector<Body*> Area::bodies() const {
    std::vector<Body*> found;
    for (auto& entry : inside)
        if (entry.who->kind() != Kind::Area) found.push_back(static_cast<Body*>(entry.who));
    return found;
}
std::vector<Area*> Area::areas() const {
    std::vector<Area*> found;
    for (auto& entry : inside)
        if (entry.who->kind() == Kind::Area) found.push_back(static_cast<Area*>(entry.who));
    return found;
}
bool Area::contains(const Collider* other) const {
    return std::ranges::find(inside, other, &Inside::who) != inside.end();
}
