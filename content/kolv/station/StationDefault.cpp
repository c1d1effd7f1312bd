/*
 * Shows the state of the seat through its sprite. Sitting down and getting up start a transition,
 * and when that ends, goOn picks the animation that follows. The guest's name is stored on
 * entering, since goOn needs it again later.
 */
#include "content/kolv/station/StationDefault.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(StationDefault, c) {}

void StationDefault::onBuilt() {
    KolvStation::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    sprite->finished.connect(this, &StationDefault::goOn);
    sprite->looped.connect(this, &StationDefault::goOn);
}

void StationDefault::goOn() {
    // Compares only the beginning, as the name goes on with the guest's kind and colour.
    if (sprite->animation().starts_with("on")) sprite->play("running_" + guest);
    if (sprite->animation() == "off") sprite->play("idle");
}

void StationDefault::tarrowEnteredStation() {
    guest = tarrowId + "_" + guestColour();
    sprite->play("on_" + guest);
}
void StationDefault::tarrowExitedStation() { sprite->play("off"); }

// The desk blinks until a player sits down.
void StationDefault::waveAlertOn() {
    KolvStation::waveAlertOn();
    sprite->play("attack");
}
