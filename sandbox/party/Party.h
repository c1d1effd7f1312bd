// A trial for an ending: charges fly towards the middle and burst to its music.
#pragma once
#include "engine/physics/RigidBody.h"
#include "game/stage/Stage.h"

class Party : public Stage {
    NODE(Party, Stage)
public:
    void beforeStart() override;
    void beforeEnd() override;
    void frame(double dt) override;

private:
    bool isIn = false; // from then on a key leads to the title
    double volume = 0; // volume of all sounds before this stage
};

class BombSpawn1 : public Node2D {
    NODE(BombSpawn1, Node2D)
public:
    void onEnter() override;

private:
    void fire();
};

class PartyMine : public RigidBody {
    NODE(PartyMine, RigidBody)
public:
    void physicsStep(double dt) override; // bursts at the top of its flight

private:
    double time = 0;
};
