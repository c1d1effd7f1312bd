// A flat drone with six legs. It circles above the Kolv until the yard gives it a target, dives at that
// monster and clings to it. As long as it clings, the monster is dazed and takes more damage.
#pragma once
#include "content/gadgets/droneyard/WaveDrone.h"

class Monster;
class Path;

class ParasiteDrone : public WaveDrone {
    NODE(ParasiteDrone, WaveDrone)
public:
    Weak<Path> path; // the path that it patrols
    Weak<Monster> target;
    bool targetReached = false; // it clings to its monster
    bool canTakeTarget() const { return !returning && cooldown <= 0 && !target; }
    void assignTarget(Monster* monster);

    void returnToOrigin() override;
    void onReady() override;
    void onLeave() override { letGo(); }
    void physicsStep(double dt) override;

private:
    double strength() const;
    void patrol(double dt);
    void cling();
    void hold();
    void letGo();

    // Cooldown: seconds until it may take a target; progress: pixels along its path.
    double cooldown = 1, progress = 0;
    double worsened = 1; // the factor by which its monster takes more damage
};
