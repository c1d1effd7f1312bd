// A fruit that makes drillbots faster. After an upgrade, a Tarrow that carries a treat has arrows beside it,
// which point to its team's drillbots.
#pragma once
#include "content/drop/Drop.h"

class Tarrow;

// A robot that eats treats. It joins the group "team1-drillbots", or that of another team.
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
    std::vector<Weak<Tarrow>> callers; // Tarrows that have arrows because of this treat
};
