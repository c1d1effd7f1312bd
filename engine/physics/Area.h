// Notices what comes and goes: reach, hits, triggers. It also sees what sleeps, is frozen or moved by code,
// and other areas. Events come after the solver; their handlers may free, add, freeze and move anything.
#pragma once
#include "engine/physics/Body.h"

class Area : public Collider {
    NODE(Area, Collider)
public:
    Kind kind() const override { return Kind::Area; }
    Signal<Body*> bodyEntered, bodyLeft;
    Signal<Area*> areaEntered, areaLeft;

    // What was inside after the last step, in order of entering.
    std::vector<Body*> bodies() const;
    std::vector<Area*> areas() const;
    bool contains(const Collider* other) const;

    // Switched on it reports what is inside already, switched off all as left.
    bool detects() const { return detecting; }
    void setDetects(bool on);
    bool isDetectable() const { return detectable; } // by other areas; rays find it in any case
    void setDetectable(bool on);

    // What the rigid bodies inside feel in place of the world's own, as far as it is switched on.
    Vec2 gravity; // pixels a second, each second
    double linearDamping = 0, angularDamping = 0;
    bool replacesGravity = false, replacesLinearDamping = false, replacesAngularDamping = false;

private:
    friend class Space;
    struct Inside {
        Collider* who;
        bool told; // its coming was signalled
    };
    bool changesAir() const { return replacesGravity || replacesLinearDamping || replacesAngularDamping; }
    std::vector<Inside> inside;
    bool detecting = true, detectable = true;
};
