// A bubble that appears where the spire has hit a shot. It swallows a number of further shots, and may hold
// monsters inside.
#pragma once
#include "engine/physics/Area.h"
#include "game/Listeners.h"
#include "game/Owned.h"

class Sprite;

class Energytrap : public Area, public Owned, public LossListener {
    NODE(Energytrap, Area)
public:
    double initialRadius = 0, initialEnergy = 0, remainingEnergy = 0, lifetime = 0;
    bool removing = false;

    void start(int projectileDamage);
    void onGameLost() override { remove(); }
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    bool haltsMonsters() const;
    void setRadius(double pixels);
    void swallow(Area* area);
    void remove();

    double radius = 0, goal = 0; // the radius approaches the goal
};
