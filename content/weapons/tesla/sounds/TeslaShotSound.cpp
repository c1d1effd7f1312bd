/*
 * Plays the sounds of a shot and of a hit, each in a node that lives only as long as its main
 * sound. The handler that frees the node is connected before that sound starts.
 */
#include "content/weapons/tesla/sounds/TeslaShotSound.h"
#include "systems/audio/Sound.h"

REGISTER(TeslaShotSound, c) {}
REGISTER(TeslaHitSound, c) {}

void TeslaShotSound::play(int power, Vec2 place, bool quickshot) {
    constexpr int LOUDEST = 4;
    power = clamp(power, 0, LOUDEST);
    setPosition(place);
    auto shot = child<Sound>("Shot" + std::to_string(power));
    shot->soundDurationElapsed.connect(this, [this] { free(); });
    if (quickshot) {
        child<Sound>("Quickshotsound")->startSound();
        // The shot is turned down to leave room for the extra sound, less so at the highest power.
        shot->setAdditionalVolume(power == LOUDEST ? -3 : -5);
    }
    shot->startSound();
}

void TeslaHitSound::onReady() {
    auto hit = child<Sound>("Hit");
    hit->soundDurationElapsed.connect(this, [this] { free(); });
    hit->startSound();
}
