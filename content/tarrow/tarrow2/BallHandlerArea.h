// Where a Tarrow acts on spheres in flight. Whose sphere it is, that peer decides: so one that two players
// want at once is had by one of them.
#pragma once
#include "engine/physics/Area.h"

class Pinball;
class Tarrow2;

class BallHandlerArea : public Area {
    NODE(BallHandlerArea, Area)
public:
    Weak<Tarrow2> tarrow; // whose it is
    void onEnter() override;

protected:
    std::vector<Pinball*> spheresInside() const; // those of this peer
};
