// A rat that scurries along the walls of dug cells, also upwards. Its child "Body" moves by physics, while
// the rat's own node stays where the rat appeared.
#pragma once
#include "content/critters/Critter.h"

class RigidBody;

class Rat : public Critter {
    NODE(Rat, Critter)
public:
    enum State : uint8_t { SEARCH, EAT, SCATTER };
    State state = SEARCH;
    Vec2 place() const override;

protected:
    void begin() override;
    void live(double dt) override;
    void timeUp() override;

private:
    void changeState(State next);
    void decide();
    void feel();
    void turnPicture(Vec2 velocity);
    RigidBody* mover = nullptr;
    Vec2 direction, tileNormal, wallNormal;
    double untilDecision = 0, fled = 0; // seconds until it decides again, and since it began to flee
};
