#include "content/kolv/station/StationDefault.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(StationDefault, c) {}

void StationDefault::onBuilt() {
    KolvStation::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    alarm = child<AnimatedSprite>("WaveAlarm");
    sprite->finished.connect(this, &StationDefault::goOn);
    sprite->looped.connect(this, &StationDefault::goOn);
}

void StationDefault::goOn() {
    if (sprite->animation().starts_with("on")) sprite->play("running_" + tarrowId);
    if (sprite->animation() == "off") sprite->play("idle");
}

void StationDefault::tarrowEnteredStation() {
    sprite->play("on_" + tarrowId);
    alarm->setVisible(false);
}
void StationDefault::tarrowExitedStation() {
    sprite->play("off");
    if (isWavePresent()) waveAlertOn();
}

// The desk goes on blinking until somebody sits down.
void StationDefault::waveAlertOn() {
    sprite->play("attack");
    alarm->setVisible(true);
    alarm->restart();
}
void StationDefault::waveAlertOff() { alarm->setVisible(false); }
