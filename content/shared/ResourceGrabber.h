// A place in the mine that wants one drop of a kind: it catches the first one that comes by and consumes it.
//   grabber->grabbed_resource.connect(this, &WaterCave::grow);
#pragma once
#include "content/drop/DropTarget.h"
#include "engine/physics/Area.h"

class ResourceGrabber : public Area, public DropTarget {
    NODE(ResourceGrabber, Area)
public:
    std::string dropType;
    bool spent = false;        // it has caught one; its owner may clear it for the next, and saves it
    std::string teamId;        // whose that was
    Signal<> grabbed_resource; // on the host

    void enable() { setDetects(true); }
    void disable() { setDetects(false); }
    Vec2 dropTarget() const override { return globalPosition(); }
    void arrived(Drop* drop) override;
    void onBuilt() override;

private:
    void grab(Area* area);
};
