// An area in which a Tarrow acts on flying spheres. The peer that simulates a sphere decides, so that only
// one player gets a sphere that two want at the same time.
#pragma once
#include "engine/physics/Area.h"

class Pinball;
class Tarrow2;

class BallHandlerArea : public Area {
    NODE(BallHandlerArea, Area)
public:
    Weak<Tarrow2> tarrow; // the owner of this area
    void onEnter() override;

protected:
    std::vector<Pinball*> spheresInside() const; // only spheres that this peer simulates
};
