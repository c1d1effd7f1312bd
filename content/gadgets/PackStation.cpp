#include "content/gadgets/PackStation.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(PackStation, c) {}

int PackStation::count() const { return int(Data->ofOr(teamId, countKey, 1).real()); }

void PackStation::onReady() {
    Style->init(this);
    showState();
    // An upgrade that adds pieces to each pack also adds them to a pack that is already finished.
    Data->follow(this, teamId + countKey, &PackStation::showState);
}

void PackStation::used(Tarrow* tarrow, int) {
    for (int left = count(); left > 0; --left) handOut(product, tarrow);
    isReady = false;
    growth = 0, grownAfter = GameWorld->getTimeBetweenWaves(teamId) * Data->real(teamId, timeKey);
    child<Sound>("PickupSound")->startSound();
    showState();
}

// Each peer counts the time for its display; only the host decides that the pack is finished.
void PackStation::frame(double dt) {
    if (isReady || GameWorld->softPaused(teamId)) return;
    growth = std::min(growth + dt * GameWorld->cycleSpeed, grownAfter);
    showProgress();
    if (growth < grownAfter || !Network->isServer()) return;
    isReady = true;
    showState();
    present();
    child<StateSynchronizer>()->changed();
}

void PackStation::present() {
    child<Sound>("ReadySound")->startSound();
    for (auto name : {"Bomb", "Extra"})
        if (auto piece = child<Node2D>(name))
            tween().fromTo(piece, "scale", Vec2(), Vec2::ONE, 0.3).ease(Easing::Back, Way::Out);
}

void PackStation::keep(SaveRecord& save) {
    CellarGadget::keep(save);
    bool was = isReady;
    save("isReady", isReady)("growth", growth)("grownAfter", grownAfter);
    if (!save.isReading() || !isInTree()) return;
    showState();
    if (isReady && !was) present();
}
