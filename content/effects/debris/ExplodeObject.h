// Bursts into a grid of pieces, each with its part of the picture. They fly up, tumble, and fade or stay
// lying.
//   Crate: { class: ExplodeObject, remove_debris: true, children: { Sprite: ..., Shape: ... } }
//   crate->detonate();
#pragma once
#include "engine/math/Random.h"
#include "engine/physics/RigidBody.h"

class Sprite;

class ExplodeObject : public RigidBody {
    NODE(ExplodeObject, RigidBody)
public:
    int blocksPerSide = 6; // an even number, up to 10
    double blocksImpulse = 600, blocksGravityScale = 10;
    double debrisMaxTime = 5;    // seconds
    bool removeDebris = false;   // false: the pieces stay where they have landed
    bool explosionDelay = false; // the blast pushes for two physics steps, not one
    LayerSet collisionMasks{1};  // what half of the pieces land on; the others fall through
    LayerSet collisionLayers;    // physics layers of half of the pieces; the others have none
    std::string fakeExplosionsGroup = "fake_explosion_particles";
    bool debugMode = false; // the key Q detonates it

    bool canDetonate = false;
    void detonate();

    void onReady() override;
    void physicsStep(double dt) override;

private:
    void addBlock(const Sprite& picture, Vec2i cell);
    void lightBurst() const;
    void blast();
    void endDebris();
    Random dice; // separate from the run's random numbers, which must not depend on effects
    Weak<Node2D> blocks;
    double left = 0; // seconds until the pieces fade or freeze
    bool pushesAgain = false;
};
