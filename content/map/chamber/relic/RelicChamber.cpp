/*
 * Runs a chamber whose gate depends on levers elsewhere and on how near a Tarrow is. The host
 * draws a number, registers it under the chamber's cell and joins a group named after it; clients
 * look the number up by cell once it has arrived. While the chamber is revealed, each frame polls
 * the levers of that number. From then on the frames of the opening animation drive the door
 * sound, the light and the step to OPEN.
 */
#include "content/map/chamber/relic/RelicChamber.h"
#include "content/map/chamber/relicswitch/RelicSwitchChamber.h"
#include "content/shared/LightLineOfSight.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/achievements/Achievements.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(RelicChamber, c) {}

namespace {
constexpr double OPENING_DISTANCE = 8 * TILE_SIZE;               // to the nearest Tarrow
constexpr int DOOR_FRAME = 1, LIGHT_FRAME = 50, OPEN_FRAME = 65; // frames of "opening"
} // namespace

void RelicChamber::onBuilt() {
    Super::onBuilt();
    back = child<AnimatedSprite>("SpriteBack");
    front = back->child<AnimatedSprite>("SpriteFront");
    lamp = child<LightLineOfSight>();
    front->frameShown.connect(this, &RelicChamber::onFrame);
}

// ---- its number: the host numbers the relic chambers, so that switches and other peers can name them ----

void RelicChamber::onReady() {
    if (Network->isClient()) {
        GameWorld->chamberIdsReceived.connect(this, [this] { getChamberId(); });
        return;
    }
    // The counter starts at 1, so 0 stays free for "no number yet". The first chamber takes 1 and
    // leaves 2 for the next.
    int next = int(Data->ofOr("map.relicchambercounter", 1).whole());
    Data->apply("map.relicchambercounter", next + 1);
    setChamberId(next);
}
void RelicChamber::setChamberId(int id) {
    // keep() can bring another number later, and the chamber must not stay in the group of the old
    // one.
    quit("relic-chamber-*");
    chamberId = id;
    join("relic-chamber-" + std::to_string(id));
    if (Network->isServer()) GameWorld->registerChamberId(coord, id);
}
int RelicChamber::getChamberId() {
    auto known = GameWorld->chamberCoordToId.find(coord);
    if (chamberId == 0 && known != GameWorld->chamberCoordToId.end()) setChamberId(known->second);
    return chamberId;
}

// ---- the gate ----

bool RelicChamber::isUnlocked() {
    // A group without levers holds nothing back, so without a number of its own the chamber must
    // not get as far as that question.
    if (currentState != REVEALED || !isExcavated() || chamberId == 0) return false;
    Tarrow* nearest = Tarrows->getClosestTarrow(globalPosition());
    if (!nearest || nearest->globalPosition().distanceTo(globalPosition()) >= OPENING_DISTANCE) return false;
    auto waits = [](RelicSwitchChamber& gate) { return !gate.isCarriedOut(); };
    return !tree().each<RelicSwitchChamber>("relic-switch-" + std::to_string(chamberId), waits);
}
void RelicChamber::frame(double dt) {
    Super::frame(dt);
    if (isUnlocked()) open();
}

void RelicChamber::onOpening() { front->play("opening"); }
void RelicChamber::onFrame(int frame) {
    // Frames that appear in another state, such as the last one that showState() sets, must not
    // set off the opening again.
    if (currentState != OPENING) return;
    if (frame == DOOR_FRAME) playSound("DoorOpen");
    if (frame == LIGHT_FRAME) {
        lamp->setLightActive(true);
        stinger("stinger_relic_chamber_excavated_");
    }
    if (frame == OPEN_FRAME) currentState = OPEN;
}

void RelicChamber::used(Tarrow* tarrow, int what) {
    auto isMate = [&](Tarrow* local) { return !tarrow || local->teamId == tarrow->teamId; };
    // Asked before the base class handles the use, while the old state still tells whether there
    // was anything to take. Without a Tarrow, each local player counts as a mate.
    if (currentState != EMPTY && std::ranges::any_of(Tarrows->local.getAll(), isMate))
        Achievements->triggerIfOpen("RELICHUNT_RELICTAKEN");
    Super::used(tarrow, what);
}
void RelicChamber::onUsed() {
    showState();
    if (Network->isServer()) Data->apply("map.relictaken", true);
    // Levers and their cables go dark on this signal.
    relicTaken();
}

void RelicChamber::showState() {
    bool isEmpty = currentState == EMPTY;
    lamp->setLightActive(currentState == OPEN);
    back->play(isEmpty ? "empty" : "running");
    // Holds for OPEN and EMPTY alike, as the states are ordered and the door stays open
    // afterwards.
    if (currentState >= OPEN) showLastFrame(*front, "opening");
    if (isEmpty) freeParts({"DoorOpen", "Usable", "GizmoSpawn"});
}

void RelicChamber::keep(SaveRecord& save) {
    Super::keep(save);
    save.forSaves("chamberId", chamberId);
    // Joins the group of the saved number; peers get theirs from the registry instead.
    if (save.isReading() && !save.isForPeers()) setChamberId(chamberId);
}
