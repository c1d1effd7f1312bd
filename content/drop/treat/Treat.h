// A fruit that drillbots love. While a Tarrow carries one, arrows show the drillbots near it.
#pragma once
#include "content/drop/Drop.h"

class Tarrow;

// Robots that a treat attracts. They are in the group "team1-drillbots".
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
    std::vector<Weak<Tarrow>> callers; // Tarrows to whom it has shown the robots
};
