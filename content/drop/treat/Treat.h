// What drillbots love: while a Tarrow has one, they see where it is.
#pragma once
#include "content/drop/Drop.h"

class Tarrow;

// In the group "team1-drillbots".
struct LuredByTreats {
    virtual ~LuredByTreats() = default;
    virtual void showNavigationArrow(Tarrow* tarrow) = 0;
    virtual void hideNavigationArrow(Tarrow* tarrow) = 0;
};

class Treat : public Drop {
    NODE(Treat, Drop)
public:
    void physicsStep(double dt) override;
    void onDropped(Carrier* carrier) override;
    void onLeave() override;

private:
    void tellRobots();
    std::vector<Weak<Tarrow>> callers; // to whom it has called them
};
