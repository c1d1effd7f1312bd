#include "content/kolv/station/StationDefault.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(StationDefault, c) {}

namespace {
// The colour in which the Tarrow is shown. In some lands it isn't the one that the player has chosen.
std::string colourOf(const Tarrow& tarrow) {
    std::string look = "content/tarrow/" + tarrow.techId + "/spriteframes-" + tarrow.skinId + "-";
    for (std::string colour : {"color1", "color2", "color3"})
        if (tarrow.tarrowSprite && Texture::exists(look + colour) &&
            tarrow.tarrowSprite->frames() == Sheet::load(look + colour))
            return colour;
    return "color0";
}
} // namespace

void StationDefault::onBuilt() {
    KolvStation::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    sprite->finished.connect(this, &StationDefault::goOn);
    sprite->looped.connect(this, &StationDefault::goOn);
}

void StationDefault::goOn() {
    if (sprite->animation().starts_with("on")) sprite->play("running_" + guest);
    if (sprite->animation() == "off") sprite->play("idle");
}

void StationDefault::tarrowEnteredStation() {
    guest = tarrowId + "_" + colourOf(*getTarrowInStation());
    sprite->play("on_" + guest);
}
void StationDefault::tarrowExitedStation() { sprite->play("off"); }

// The desk blinks until a player sits down.
void StationDefault::waveAlertOn() {
    KolvStation::waveAlertOn();
    sprite->play("attack");
}
