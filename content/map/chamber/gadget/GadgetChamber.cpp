/*
 * Opens a vault by animation: open() leads to onOpening(), which plays "opening", and when the
 * sprite has finished, onOpened() makes the gadget available. showState() sets the picture for a
 * state without playing the opening.
 */
#include "content/map/chamber/gadget/GadgetChamber.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(GadgetChamber, c) {}

namespace {
constexpr int STINGER_FRAME = 7; // the frame of "opening" in which the melody begins
} // namespace

void GadgetChamber::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    sprite->frameShown.connect(this, &GadgetChamber::onFrame);
    sprite->finished.connect(this, &GadgetChamber::onOpened);
    if (auto gizmo = child<Node2D>("SocketedGizmo")) gizmo->hide();
}

void GadgetChamber::onOpening() {
    sprite->play("opening");
    playSound("DoorOpen");
}
void GadgetChamber::onFrame(int frame) {
    // The state has to be tested too, as the signal does not tell which animation runs, and
    // "default" also has a frame 7.
    if (currentState == OPENING && frame == STINGER_FRAME) stinger("stinger_gadget_chamber_excavated_");
}
void GadgetChamber::onOpened() {
    if (currentState != OPENING) return; // a player on another machine has already taken the gadget
    currentState = OPEN;
    showState();
}

void GadgetChamber::showState() {
    if (currentState == REVEALED) sprite->play("default");
    if (currentState == OPEN) showLastFrame(*sprite, "opening");
    if (auto gizmo = child<Node2D>("SocketedGizmo")) gizmo->setVisible(currentState == OPEN);
    if (currentState != EMPTY) return;
    sprite->play("empty");
    // These parts are gone for good, so whatever needs GizmoSpawn must run before the chamber
    // becomes EMPTY.
    freeParts({"SocketedGizmo", "Usable", "GizmoSpawn", "DoorOpen"});
}
