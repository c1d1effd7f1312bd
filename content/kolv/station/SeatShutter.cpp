/*
 * Plays a seat's shutter animations and times what is seen behind it. Opening and closing each
 * start a transition; its frames show the guest or hide the background, and its end leads on to
 * "running" or "idle". belongTo has to come first, as it finds the nodes the other methods use.
 */
#include "content/kolv/station/SeatShutter.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"

namespace {
constexpr int SHUTTER_OPEN = 6, SHUTTER_CLOSED = 3; // frames of the animations "on" and "off"
}

void SeatShutter::belongTo(Node2D& seat) {
    sprite = seat.child<AnimatedSprite>("Sprite");
    guest = seat.child<AnimatedSprite>("TarrowSprite");
    background = seat.child<Node2D>("SpriteBackground");
    sprite->frameShown.connect(&seat, [this](int frame) { onFrame(frame); });
    sprite->finished.connect(&seat, [this] { goOn(); });
    sprite->looped.connect(&seat, [this] { goOn(); });
}

void SeatShutter::onFrame(int frame) {
    if (sprite->animation() == "on" && frame == SHUTTER_OPEN) {
        guest->setVisible(true);
        background->show();
    }
    if (sprite->animation() == "off" && frame == SHUTTER_CLOSED) background->hide();
}
// "attack" matches neither case, so a flash lasts until the shutter opens or closes.
void SeatShutter::goOn() {
    if (sprite->animation() == "on") sprite->play("running");
    if (sprite->animation() == "off") sprite->play("idle");
}

void SeatShutter::open(const Tarrow& sitting) {
    if (auto looks = sitting.tarrowSprite) guest->setFrames(looks->frames());
    sprite->play("on");
}
void SeatShutter::close() {
    guest->setVisible(false);
    sprite->play("off");
}
void SeatShutter::flash() { sprite->play("attack"); }
