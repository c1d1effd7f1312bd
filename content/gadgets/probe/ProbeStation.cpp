/*
 * Holds a Tarrow for 1.2 seconds, refills its probe's charges and lets it go. used starts the
 * hold, and physicsStep draws the Tarrow to its place and ends the hold. letGo also runs when the
 * station leaves the tree, so that a held Tarrow does not stay marked as externally moved. When
 * the team's hasstation value is false, the station gives up its slot and frees itself.
 */
#include "content/gadgets/probe/ProbeStation.h"
#include "content/gadgets/probe/Probe.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(ProbeStation, c) {}

namespace {
constexpr double GLIDE_SECONDS = 0.2, CHARGING_SECONDS = 1.2;
} // namespace

void ProbeStation::onReady() {
    Style->init(this);
    Data->follow(this, teamId + ".probe.hasstation", &ProbeStation::setWanted);
}
void ProbeStation::onLeave() { letGo(); }

// Once the probes recharge by themselves, their station disappears, so that another one can take its place.
void ProbeStation::setWanted(bool wanted) {
    if (wanted || isDying()) return;
    openPlace();
    free();
    moveUp();
}
void ProbeStation::openPlace() const {
    // The slot becomes available again only if a record still had a cellar scene, so a second run
    // adds no second slot.
    bool stood = false;
    for (auto& id : GameWorld->addedGadgetIds[teamId]) // includes those of players who have left
        if (auto record = GameWorld->upgrades.find(id); record && plainOf(id) == "probe")
            stood |=
                std::erase_if((*record)->scenes, [](auto& scene) { return scene.first == "cellar"; }) > 0;
    if (stood) GameWorld->availableTechSlots.push_back(teamId + ".cellar");
}

// Moves the station on the right into the free place on the left, because loading and joining peers would put
// it there.
void ProbeStation::moveUp() const {
    auto kolv = ancestor<Kolv>();
    for (Node* other : kolv->getCellarGadgets()) kolv->addGadget(other, teamId, "cellar");
}

bool ProbeStation::canUse(Tarrow* tarrow, int) const {
    return !held && tarrow && tarrow->teamId == teamId && tarrow->child<Probe>() &&
           Probe::chargesOf(tarrow->playerId) < Probe::mostCharges(teamId);
}
void ProbeStation::used(Tarrow* tarrow, int) {
    if (!tarrow) return;
    held = tarrow;
    time = 0;
    tarrow->externallyMoved = true;
    child<Sound>("ChargeSound")->startSound();
}

void ProbeStation::physicsStep(double dt) {
    if (!held) return;
    time += dt;
    Vec2 place = child<Node2D>("Place")->globalPosition();
    // The share is dt over the time left to glide, so the Tarrow moves evenly. With dt = 0.05 it
    // is 1/3, 1/2 and then 1, and it stays 1 from there on, which holds the Tarrow in place.
    if (held->isPlayedHere())
        held->setPosition(
            held->position().lerp(place, std::min(dt / std::max(GLIDE_SECONDS - time, dt), 1.0)));
    if (time < CHARGING_SECONDS) return;
    Probe::refill(held->playerId, teamId);
    letGo();
}
void ProbeStation::letGo() {
    if (held) held->externallyMoved = false;
    held = nullptr;
}

void ProbeStation::frame(double) {
    bool isWaited = std::ranges::any_of(Tarrows->getAllOfTeam(teamId),
                                        [this](Tarrow* tarrow) { return canUse(tarrow, 0); });
    auto sprite = child<AnimatedSprite>("Sprite");
    // The picture is compared before and after, so that Usable::update runs on a change and not in
    // each frame.
    std::string before = sprite->animation();
    sprite->ensure(held ? "charging" : isWaited ? "on" : "off");
    if (sprite->animation() != before) Usable::update(*this);
}
