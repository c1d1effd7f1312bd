// The pull of the second Tarrow, or of a bundle that it sends home, on a carryable: as long as it has
// strength, the body floats without weight. `Drops` reduces the strength over time.
#pragma once
#include "engine/scene/Node2D.h"

class Carryable;
class CarryInfluence;
class Particles;

// Several influences that move together.
struct InfluenceBundle {
    virtual ~InfluenceBundle() = default;
    virtual bool startedInCenter() const = 0;
    virtual void removeCarryInfluence(CarryInfluence* influence) = 0;
};

class CarryInfluence : public Node2D {
    NODE(CarryInfluence, Node2D)
public:
    static constexpr std::string_view SCENE = "content/shared/CarryInfluence";

    double strength = 0;
    double totalDuration = 5;
    bool beingPulled = false;
    Weak<Node> carrier; // the Tarrow or bundle that last pulled the body
    Carryable* getCarryable() const;

    void applyBundle(InfluenceBundle* bundle);
    bool isBundled() const { return bundle; }
    InfluenceBundle* getBundle() const { return bundle; }
    void exitBundle();
    void dissolve(); // removes this pull, unless a Tarrow is carrying the body by it
    void age(double dt);

    void onReady() override;
    void physicsStep(double dt) override;

private:
    void showStrength();

    Weak<InfluenceBundle> bundle;
    Particles* particles = nullptr; // none if the player has reduced particles
};
