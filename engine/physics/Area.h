// An area signals which bodies and other areas enter and leave it: for reach, hits and triggers. It notices
// those on the layers of its mask, also sleeping and frozen ones. It signals once all bodies have moved, or
// at once if something inside leaves the tree; handlers may free or move anything.
#pragma once
#include "engine/physics/Body.h"

class Area : public Collider {
    NODE(Area, Collider)
public:
    Kind kind() const override { return Kind::Area; }
    Signal<Body*> bodyEntered, bodyLeft;
    Signal<Area*> areaEntered, areaLeft;

    // The bodies inside after the last step, in order of entering.
    std::vector<Body*> bodies() const;
    std::vector<Area*> areas() const;
    bool contains(const Collider* other) const;

    // When detection is switched on, all that is inside is signalled as entered; when off, as left.
    bool detects() const { return detecting; }
    void setDetects(bool on);
    bool isDetectable() const { return detectable; } // do other areas notice this one? Rays always do
    void setDetectable(bool on);

    // Gravity and damping for rigid bodies inside. Each only counts if its switch below is on.
    Vec2 gravity; // pixels a second, each second
    double linearDamping = 0, angularDamping = 0;
    bool replacesGravity = false, replacesLinearDamping = false, replacesAngularDamping = false;

private:
    friend class Space;
    struct Inside {
        Collider* who;
        bool told; // true once its entering was signalled
    };
    bool changesAir() const { return replacesGravity || replacesLinearDamping || replacesAngularDamping; }
    std::vector<Inside> inside;
    bool detecting = true, detectable = true;
};
