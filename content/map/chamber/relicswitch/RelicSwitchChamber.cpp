#include "content/map/chamber/relicswitch/RelicSwitchChamber.h"
#include "content/map/chamber/relic/RelicChamber.h"
#include "content/map/chamber/relicswitch/NewCable/CablePath.h"
#include "content/shared/LightLineOfSight.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(RelicSwitchChamber, c) {}

namespace {
constexpr double OPENS_AFTER = 0.4; // seconds from its last cell
constexpr double CABLE_DELAY = 0.1; // from the lever to the light
} // namespace

void RelicSwitchChamber::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    lamp = child<LightLineOfSight>();
    ambience = child<AmbienceFade>("ChamberAmbClosed");
    sprite->finished.connect(this, &RelicSwitchChamber::onAnimationEnd);
}

// ---- its relic. Clients wait for the numbers that the host gives, a saved run for all its chambers ----

void RelicSwitchChamber::onReady() {
    if (Network->is_server()) findRelic();
    GameWorld->chamberIdsReceived.connect(this, &RelicSwitchChamber::findRelic);
    GameWorld->savegame_loaded.connect(this, &RelicSwitchChamber::findRelic);
}
void RelicSwitchChamber::findRelic() {
    if (relic) return;
    double nearest = 1e9;
    tree().each<RelicChamber>("relicchamber", [&](RelicChamber& each) {
        double distance = each.globalPosition().distanceTo(globalPosition());
        if (distance < nearest) relic = &each, nearest = distance;
    });
    if (!relic) return;
    serve(relic->get_chamber_id());
    relic->relic_taken.connect(this, &RelicSwitchChamber::deactivate);
    layCable();
}
void RelicSwitchChamber::layCable() {
    if (!map()) return;
    cable = makeScene<CablePath>("content/map/chamber/relicswitch/NewCable/CablePath");
    cable->startPoint = globalPosition() + getCenter();
    cable->endPoint = relic->globalPosition() + relic->getCenter();
    map()->addToBackground(cable);
    relic->relic_taken.connect(cable.get(), &CablePath::deactivate);
    if (isCarriedOut()) lightCable(); // restored before
}
void RelicSwitchChamber::lightCable() {
    if (cable && !bool(Data->ofOr("map.relictaken", false))) cable->activate();
}
void RelicSwitchChamber::serve(int id) {
    quit("relic-switch-*");
    chamberId = id;
    join("relic-switch-" + std::to_string(id));
}

// ---- dug out and used ----

void RelicSwitchChamber::onRevealed() { sprite->play("default"); }

void RelicSwitchChamber::onOpening() {
    after(OPENS_AFTER, [this] {
        sprite->play("opening");
        playSound("DoorOpen");
        if (currentState == OPENING) currentState = OPEN;
    });
}
void RelicSwitchChamber::onAnimationEnd() {
    if (sprite->animation() == "opening") {
        readyToUse = true;
        if (currentState == EMPTY) onUsed();
    } else if (sprite->animation() == "empty")
        showState();
}
void RelicSwitchChamber::onUsed() {
    if (!readyToUse) return;
    sprite->play("empty");
    playSound("ChamberSwitchHit");
    after(CABLE_DELAY, [this] { lightCable(); });
    freeParts({"Usable", "ChamberAmbClosed"});
    ambience = child<AmbienceFade>("ChamberAmbOpen");
}

void RelicSwitchChamber::deactivate() {
    sprite->play("deactivated");
    lamp->setLightActive(false);
    freeParts({"ChamberAmbOpen"});
}

void RelicSwitchChamber::showState() {
    if (currentState == REVEALED) sprite->play("default");
    if (currentState < OPEN) return;
    readyToUse = true;
    if (currentState == OPEN) return showLastFrame(*sprite, "opening");
    freeParts({"Usable", "ChamberAmbClosed"});
    if (bool(Data->ofOr("map.relictaken", false))) return deactivate();
    ambience = child<AmbienceFade>("ChamberAmbOpen");
    lamp->setLightActive(true);
    sprite->play("running");
    lightCable();
}

void RelicSwitchChamber::keep(SaveRecord& save) {
    Super::keep(save);
    save.forSaves("chamberId", chamberId);
    if (save.isReading() && !save.isForPeers()) serve(chamberId);
}
