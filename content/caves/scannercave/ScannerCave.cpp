/*
 * Turns two fed stoves into a risen eye that a player can take. A grabber's signal reaches fed,
 * which calls playGrabResourceAnimations here and over the network; that lights the stove and lets
 * showState choose the animations. With both stoves lit the mast rises, and the end of that
 * animation calls risen, which sets activated and so opens canUse. The burns flags are the shared
 * state from which the rest is derived.
 */
#include "content/caves/scannercave/ScannerCave.h"
#include "content/shared/ResourceGrabber.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(ScannerCave, c) {
    c.remote("playGrabResourceAnimations", &ScannerCave::playGrabResourceAnimations, FromHost);
}

void ScannerCave::onBuilt() {
    Super::onBuilt();
    mast = child<AnimatedSprite>("Scanner");
    mast->finished.connect(this, &ScannerCave::risen);
    for (int i : {0, 1}) {
        std::string side = i ? "Right" : "Left";
        stoves[size_t(i)] = {child<ResourceGrabber>(side + "Res"), child<AnimatedSprite>(side)};
        stoves[size_t(i)].grabber->grabbedResource.connect(this, &ScannerCave::fed, i);
    }
}

uint8_t ScannerCave::grabs() const { return uint8_t(std::ranges::count(stoves, true, &Stove::burns)); }

void ScannerCave::fed(int side) {
    child<StateSynchronizer>()->networkRpc(remote(this, &ScannerCave::playGrabResourceAnimations, side),
                                           HERE_TOO);
}
void ScannerCave::playGrabResourceAnimations(int side) {
    // The number indexes an array of two, so it is checked before use.
    if (side < 0 || side > 1) return net().refuse("a stove of the scanner", "there are two");
    // A stove that burns already stays as it is: no second sound, and the mast's animation isn't
    // started again.
    if (std::exchange(stoves[size_t(side)].burns, true)) return;
    sound("StoveSound");
    showState();
}

void ScannerCave::showState() {
    Super::showState();
    for (auto& [grabber, sprite, burns] : stoves) {
        sprite->play(hasFind && burns ? "burning" : "cold");
        grabber->child<Node2D>("Wanted")->setVisible(hasFind && !burns);
    }
    auto hum = child<Sound>("ActiveAmbSound");
    if (!hasFind)
        hum->stopIfPlaying();
    else if (grabs() > 0 && isRevealed())
        hum->startIfNotPlaying();
    // With one stove lit the mast waits. With two it rises, until risen has set activated; from
    // then on each refresh shows it awake instead of raising it again.
    mast->play(grabs() < 2 ? "waiting" : activated ? "awake" : "rising");
}
void ScannerCave::risen() {
    activated = true;
    mast->play("awake");
    Usable::update(*this);
}

void ScannerCave::take(Tarrow&) {
    constexpr int REVEAL_DISTANCE_CELLS = 2;
    if (Network->isServer()) Data->apply("map.revealdistance", REVEAL_DISTANCE_CELLS);
}

// Ore on its way into a stove is saved as a drop, and is caught again after loading.
void ScannerCave::keep(SaveRecord& save) {
    Super::keep(save);
    uint8_t fed = grabs();
    save("activated", activated)("grabs", fed);
    save("resourceleftused", stoves[0].burns)("resourcerightused", stoves[1].burns);
    if (!save.isReading()) return;
    for (auto& stove : stoves) stove.grabber->spent = stove.burns;
    // A run saved while the mast was rising has two burning stoves but no activated flag. It loads
    // with the eye already up. This must come before showState, which reads the flag.
    activated |= grabs() == 2;
    showState();
}
