#include "content/kolv/station/SecondaryStation.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(SecondaryStation, c) {}

namespace {
constexpr int SHUTTER_OPEN = 6, SHUTTER_CLOSED = 3; // frames of "on" and "off"
}

void SecondaryStation::onBuilt() {
    KolvStation::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    guest = child<AnimatedSprite>("TarrowSprite");
    background = child<Node2D>("SpriteBackground");
    sprite->frameShown.connect(this, &SecondaryStation::onFrame);
    sprite->finished.connect(this, &SecondaryStation::goOn);
    sprite->looped.connect(this, &SecondaryStation::goOn);
}

void SecondaryStation::setEnabled(bool on) {
    setVisible(on);
    usable->setDetects(on);
    usable->setDetectable(on);
}

void SecondaryStation::onFrame(int frame) {
    if (sprite->animation() == "on" && frame == SHUTTER_OPEN) {
        guest->setVisible(true);
        background->show();
    }
    if (sprite->animation() == "off" && frame == SHUTTER_CLOSED) background->hide();
}
void SecondaryStation::goOn() {
    if (sprite->animation() == "on") sprite->play("running");
    if (sprite->animation() == "off") sprite->play("idle");
}

void SecondaryStation::tarrowEnteredStation() {
    if (auto looks = getTarrowInStation()->tarrow_sprite) guest->setFrames(looks->frames());
    sprite->play("on");
}
void SecondaryStation::tarrowExitedStation() {
    guest->setVisible(false);
    sprite->play("off");
}
void SecondaryStation::waveAlertOn() { sprite->play("attack"); }
