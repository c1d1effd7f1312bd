// Something that can be delivered: ore, the relic, or a find such as a gadget. A target catches the drop,
// which floats there and is absorbed. Then the host adds it to the team's stock.
//   drop->floatToDropTarget(target);             // on the host; from then on nobody can pick it up
//   Level->drops->networkShred(drop, teamId);    // on the host, when the drop has arrived
#pragma once
#include "content/drop/DropTarget.h"
#include "content/shared/Carryable.h"
#include "engine/scene/Task.h"

class Particles;
class Sound;

class Drop : public Carryable, public DropTarget {
    NODE(Drop, Carryable)
public:
    // ---- settings of the scene ----
    bool stabilizeRotation = false; // turns itself upright
    bool floatUncarried = false;    // hovers while nobody carries it
    bool hasInterDropCollisionSound = false;
    double independentSpeedClamp = 2, independentAcceleration = 1, arrivalDistanceToTarget = 3;
    Node2D* dropSprite = nullptr; // shrinks or fades as it is absorbed

    // ---- delivery ----
    bool absorbed = false;
    Weak<DropTarget> dropTargetRef;
    std::optional<Vec2> dropTargetPosition; // where it flies while it shrinks; none: it stays
    void floatToDropTarget(DropTarget* target);
    virtual void deactivate();               // nobody can pick it up any more
    virtual void shrink(std::string teamId); // an empty team: no team gets it
    virtual void shred(std::string teamId);
    void remove();     // removes it without any effect, and no team gets it
    void bookCredit(); // credits the team at once, as a save doesn't wait for the end of the shrinking
    virtual std::vector<std::string> contents() const { return {type}; } // what a team gets for it
    Vec2 dropTarget() const override { return dropTargetPosition.value_or(globalPosition()); }
    void arrived(Drop*) override {}

    // ---- physics layers: in front of other drops, behind them (in a lift), or passing through them ----
    void moveToPhysicsBackLayer();
    void moveToPhysicsFrontLayer();
    void noCollisions();

    static void wakeUp(Node* body, bool force = false); // pushes a sleeping drop; with `force`, any drop
    bool isRestored = false; // true: the run's totals already include it, as after reading a save
    void setTeam(const std::string& teamId) override;
    void onCarried(Carrier* carrier) override;
    void onDropped(Carrier* carrier) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void floatToTarget(double dt);
    void resolveStuck(double dt);
    void bump(Body* other);
    bool beginAbsorption(const std::string& teamId);
    Task vanish(std::vector<Particles*> emitters);

    std::string creditedTeam; // gets the drop while it shrinks
    double bounciness = 0;
    double stuckTime = 0;
    Vec2 lastIndependentPosition;
    Sound* bumpSound = nullptr;
    double silentUntil = 0;
    // Ids of bodies, and the time until which touching each of them makes no sound.
    std::vector<std::pair<uint64_t, double>> recentCollisions;
};
