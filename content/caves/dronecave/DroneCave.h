// Behind a hatch sleeps a drone. Whoever feeds it has it for the rest of the run: it hauls ore home for that
// team.
#pragma once
#include "content/caves/Cave.h"

class AnimatedSprite;
class DroneDispatcher;
class ResourceGrabber;

class DroneCave : public Cave {
    NODE(DroneCave, Cave)
public:
    bool hasDrone = true, opening = false; // its door opens, and then it wakes up
    std::string teamId;                    // who fed it

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    void fed();
    void playOpeningVisuals(std::string team);
    void doorOpened();
    void spawnDrone();
    void showState();

    double untilOut = 0; // seconds; from the open door on
    AnimatedSprite *door = nullptr, *sleeper = nullptr;
    ResourceGrabber* grabber = nullptr;
    DroneDispatcher* dispatcher = nullptr;
};
