// A place in the mine that needs a drop of a certain type. It catches and consumes the first one that comes
// near.
//   grabber->grabbedResource.connect(this, &DroneCave::fed);
#pragma once
#include "content/drop/DropTarget.h"
#include "engine/physics/Area.h"

class ResourceGrabber : public Area, public DropTarget {
    NODE(ResourceGrabber, Area)
public:
    std::string dropType;
    // True once it has caught a drop. Its owner saves this flag, and clears it to let it catch another drop.
    bool spent = false;
    std::string teamId;       // the team of the caught drop
    Signal<> grabbedResource; // emitted on the host

    void enable() { setDetects(true); }
    void disable() { setDetects(false); }
    Vec2 dropTarget() const override { return globalPosition(); }
    void arrived(Drop* drop) override;
    void onBuilt() override;

private:
    void grab(Area* area);
};
