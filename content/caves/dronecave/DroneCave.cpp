/*
 * A catch of the grabber opens the hatch on the networked machines through playOpeningVisuals,
 * which also gives the dispatcher its team. When the door animation ends, doorOpened starts a
 * countdown that only the server runs down in frame. The server then sends spawnDrone, which
 * clears the cave, and has the dispatcher spawn the real drone.
 */
#include "content/caves/dronecave/DroneCave.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/shared/ResourceGrabber.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/network/Network.h"

REGISTER(DroneCave, c) {
    c.remote("playOpeningVisuals", &DroneCave::playOpeningVisuals, FromHost)
        .remote("spawnDrone", &DroneCave::spawnDrone, FromHost);
}

static constexpr double WAKING_SECONDS = 2; // from the moment when the door is open until the drone flies out

void DroneCave::onBuilt() {
    Super::onBuilt();
    door = child<AnimatedSprite>("Door"), sleeper = child<AnimatedSprite>("Drone");
    grabber = child<ResourceGrabber>(), dispatcher = child<DroneDispatcher>();
    grabber->grabbedResource.connect(this, &DroneCave::fed);
    door->finished.connect(this, &DroneCave::doorOpened);
}

void DroneCave::fed() {
    child<StateSynchronizer>()->networkRpc(remote(this, &DroneCave::playOpeningVisuals, grabber->teamId),
                                           HERE_TOO);
}
void DroneCave::playOpeningVisuals(std::string team) {
    // A hatch that is already opening or empty keeps the team that fed it first.
    if (opening || !hasDrone) return;
    teamId = std::move(team);
    dispatcher->init(teamId);
    opening = true;
    sound("DoorOpenSound");
    showState();
}
void DroneCave::doorOpened() {
    door->hide();
    untilOut = WAKING_SECONDS;
}

void DroneCave::frame(double dt) {
    // The subtraction comes last, so it runs only on the server and only while a countdown is
    // active. It falls to zero or below once, and the first test stops later frames.
    if (untilOut <= 0 || !Network->isServer() || (untilOut -= dt) > 0) return;
    child<StateSynchronizer>()->networkRpc(remote(this, &DroneCave::spawnDrone), HERE_TOO);
    dispatcher->networkSpawnDrone();
}
void DroneCave::spawnDrone() {
    hasDrone = opening = false;
    sound("DroneTakenSound");
    showState();
}

void DroneCave::showState() {
    sleeper->setVisible(hasDrone);
    door->setVisible(hasDrone);
    door->play(opening ? "opening" : "default");
    grabber->child<Node2D>("Wanted")->setVisible(hasDrone && !opening);
}

// Ore that is still floating to the hatch is saved as a drop, and is caught again after loading.
void DroneCave::keep(SaveRecord& save) {
    Super::keep(save);
    bool isFed = opening || !hasDrone;
    save("hasDrone", hasDrone)("opening", opening)("teamId", teamId)("resourceused", isFed);
    if (save.isReading()) {
        grabber->spent = isFed;
        // untilOut isn't saved. A run saved during the opening plays the door again in showState,
        // and doorOpened restarts the countdown.
        opening = hasDrone && isFed;
        if (!teamId.empty()) dispatcher->init(teamId);
        showState();
    }
    dispatcher->keep(save);
}
