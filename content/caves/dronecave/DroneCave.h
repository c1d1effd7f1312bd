// A drone sleeps behind a hatch. The team that feeds it has it for the rest of the run: it hauls ore home.
#pragma once
#include "content/caves/Cave.h"

class AnimatedSprite;
class DroneDispatcher;
class ResourceGrabber;

class DroneCave : public Cave {
    NODE(DroneCave, Cave)
public:
    bool hasDrone = true, opening = false; // opening: from the opening of the door until the drone flies out
    std::string teamId;                    // the team that fed the drone

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    void fed();
    void playOpeningVisuals(std::string team);
    void doorOpened();
    void spawnDrone();
    void showState();

    double untilOut = 0; // seconds until the drone flies out, counted once the door is open
    AnimatedSprite *door = nullptr, *sleeper = nullptr;
    ResourceGrabber* grabber = nullptr;
    DroneDispatcher* dispatcher = nullptr;
};
