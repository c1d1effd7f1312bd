// A flat thing with six legs. It circles above the Kolv until its yard shows it a monster, dives at it and
// clings to it: as long as it does so, the monster is dazed, and suffers more from every hit.
#pragma once
#include "content/gadgets/droneyard/WaveDrone.h"

class Monster;
class Path;

class ParasiteDrone : public WaveDrone {
    NODE(ParasiteDrone, WaveDrone)
public:
    Weak<Path> path; // which it patrols
    Weak<Monster> target;
    bool targetReached = false; // it clings to it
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

    double cooldown = 1, progress = 0; // seconds since the start; pixels along its path
    double worsened = 1;               // the factor by which its monster takes more damage
};
