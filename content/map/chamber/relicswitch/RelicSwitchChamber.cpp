/*
 * Runs a lever that holds back the gate of one relic. It picks the relic, joins the group with
 * that chamber's number, which RelicChamber polls through isCarriedOut(), and lays a cable there.
 * A pull may come before the opening animation has ended, so its effect waits for both. Then the
 * lever's animation, the delayed light in the cable and the steady running state follow, until the
 * relic is taken and all goes dark.
 */
#include "content/map/chamber/relicswitch/RelicSwitchChamber.h"
#include "content/map/chamber/relic/RelicChamber.h"
#include "content/map/chamber/relicswitch/NewCable/CablePath.h"
#include "content/shared/LightLineOfSight.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/network/Network.h"

REGISTER(RelicSwitchChamber, c) {}

namespace {
constexpr double OPENING_DELAY_SECONDS = 0.4; // after its last cell was dug out
constexpr double CABLE_DELAY_SECONDS = 0.1;   // between the pull of the lever and the light
} // namespace

void RelicSwitchChamber::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    lamp = child<LightLineOfSight>();
    ambience = child<AmbienceFade>("ChamberAmbClosed");
    sprite->finished.connect(this, &RelicSwitchChamber::onAnimationEnd);
}

// ---- finding its relic, once all chambers exist and have their numbers from the host or the save ----

void RelicSwitchChamber::onReady() {
    if (Network->isServer()) later([this] { findRelic(); }); // later, when all chambers exist
    GameWorld->chamberIdsReceived.connect(this, &RelicSwitchChamber::findRelic);
    GameWorld->savegameLoaded.connect(this, &RelicSwitchChamber::findRelic);
}
void RelicSwitchChamber::findRelic() {
    // Several events lead here. The first that finds a relic settles the choice, so later ones
    // neither lay a second cable nor connect twice.
    if (relic) return;
    relic = chooseRelic();
    if (!relic) return;
    // On a client this call also fetches the relic's number if that chamber hasn't done so yet, so
    // it doesn't matter which of the two hears of the numbers first.
    serve(relic->getChamberId());
    relic->relicTaken.connect(this, &RelicSwitchChamber::deactivate);
    layCable();
    // After loading, the relic may have been taken already, and its signal won't come again.
    if (relic->isTaken() && currentState >= OPEN) deactivate();
}

// Chooses a relic so that all relics have equally many levers. Levers that are much nearer to one relic than
// to the others choose first.
RelicChamber* RelicSwitchChamber::chooseRelic() const {
    std::vector<RelicChamber*> relics;
    std::vector<RelicSwitchChamber*> levers;
    tree().each<RelicChamber>("relicchamber", [&](auto& each) { relics.push_back(&each); });
    tree().each<RelicSwitchChamber>("relicswitch", [&](auto& each) { levers.push_back(&each); });
    auto nearestFirst = [&](const RelicSwitchChamber* lever) {
        auto sorted = relics;
        std::ranges::stable_sort(sorted, {}, [lever](auto each) { return lever->distanceTo(*each); });
        return sorted;
    };
    // Sorts by how much farther the second nearest relic is than the nearest, largest first.
    // Distances of 100 and 500 give 400 and choose before 200 and 250, which give 50. With a
    // single relic all get 0 and keep their order.
    std::ranges::stable_sort(levers, std::greater(), [&](auto lever) {
        auto sorted = nearestFirst(lever);
        return sorted.size() < 2 ? 0 : lever->distanceTo(*sorted[1]) - lever->distanceTo(*sorted[0]);
    });
    std::map<RelicChamber*, size_t> served;
    for (auto lever : levers)
        for (auto each : nearestFirst(lever)) {
            // A relic is full once its levers times the number of relics reach the number of
            // levers. With 5 levers and 2 relics it still accepts a third (2 * 2 < 5) but no
            // fourth (3 * 2 >= 5), which leads to 3 and 2.
            if (served[each] * relics.size() >= levers.size()) continue;
            ++served[each];
            // Each lever goes through the whole distribution and stops at its own turn, so the
            // levers agree without storing a common result.
            if (lever == this) return each;
            break;
        }
    return nullptr;
}
double RelicSwitchChamber::distanceTo(const RelicChamber& other) const {
    return other.globalPosition().distanceTo(globalPosition());
}

void RelicSwitchChamber::layCable() {
    if (!map()) return;
    cable = makeScene<CablePath>("content/map/chamber/relicswitch/NewCable/CablePath");
    // Both ends must be set before the cable is added, because it lays its curve in onReady.
    cable->startPoint = globalPosition() + getCenter();
    cable->endPoint = relic->globalPosition() + relic->getCenter();
    map()->addToBackground(cable);
    relic->relicTaken.connect(cable.get(), &CablePath::deactivate);
    if (isCarriedOut()) lightCable(); // after loading, the lever may have been used before
}
void RelicSwitchChamber::lightCable() {
    // The relic may have gone during the delay before this call, and its cable must then stay
    // dark.
    if (cable && !relic->isTaken()) cable->activate();
}
void RelicSwitchChamber::serve(int id) {
    quit("relic-switch-*");
    chamberId = id;
    join("relic-switch-" + std::to_string(id));
}

// ---- digging out and use ----

void RelicSwitchChamber::onRevealed() { sprite->play("default"); }

void RelicSwitchChamber::onOpening() {
    after(OPENING_DELAY_SECONDS, [this] {
        sprite->play("opening");
        playSound("DoorOpen");
        // If a player pulled the lever during the delay, the state is already EMPTY, and OPEN
        // would undo the pull.
        if (currentState == OPENING) currentState = OPEN;
    });
}
void RelicSwitchChamber::onAnimationEnd() {
    if (sprite->animation() == "opening") {
        readyToUse = true;
        // Makes up for a pull during the opening, which onUsed() had put off.
        if (currentState == EMPTY) onUsed();
    } else if (sprite->animation() == "empty")
        showState();
}
void RelicSwitchChamber::onUsed() {
    // Too early: onAnimationEnd() calls this again when the opening is over.
    if (!readyToUse) return;
    sprite->play("empty");
    playSound("ChamberSwitchHit");
    after(CABLE_DELAY_SECONDS, [this] { lightCable(); });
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
    // A loaded chamber doesn't play its opening, whose end would otherwise set this.
    readyToUse = true;
    if (currentState == OPEN) return showLastFrame(*sprite, "opening");
    freeParts({"Usable", "ChamberAmbClosed"});
    // If the relic isn't known yet, findRelic() makes up for this later.
    if (relic && relic->isTaken()) return deactivate();
    ambience = child<AmbienceFade>("ChamberAmbOpen");
    lamp->setLightActive(true);
    sprite->play("running");
    // Does nothing while there is no cable; layCable() then lights it itself.
    lightCable();
}

void RelicSwitchChamber::keep(SaveRecord& save) {
    Super::keep(save);
    save.forSaves("chamberId", chamberId);
    // Joins the group at once, so that the gate counts this lever even before findRelic() has run.
    if (save.isReading() && !save.isForPeers()) serve(chamberId);
}
