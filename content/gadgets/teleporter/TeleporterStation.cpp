/*
 * Holds the pod until a player takes it, and afterwards is the home end of its journeys. The
 * station and the pod store no pointer to each other: each looks its partner up by team when
 * needed, and the result can be null. hasTeleporter decides what a hit does: hand out the pod, or
 * ask the pod in the mine to fetch the player.
 */
#include "content/gadgets/teleporter/TeleporterStation.h"
#include "content/gadgets/teleporter/Teleporter.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(TeleporterStation, c) {}

TeleporterStation* TeleporterStation::of(const std::string& teamId) {
    for (Node* node : tree().group("teleporter-stations"))
        if (auto station = as<TeleporterStation>(node); station->teamId == teamId) return station;
    return nullptr;
}
Teleporter* TeleporterStation::teleporter() const {
    for (Node* node : tree().group("teleporters"))
        if (auto pod = as<Teleporter>(node); pod->teamId() == teamId) return pod;
    return nullptr;
}
// Players arrive in the shaft near the station, so that another press takes them back.
Vec2 TeleporterStation::teleportPosition() const {
    constexpr double ARRIVAL_OFFSET = 4;
    Vec2 shaft = child<Node2D>("Output")->globalPosition();
    // Goes from the shaft towards the station, by 4 at most: a station 10 away gives a point 4
    // from the shaft.
    return shaft + (globalPosition() - shaft).limitLength(ARRIVAL_OFFSET);
}

void TeleporterStation::onReady() {
    Level->addTutorial(this, "teleporter_take", teamId);
    Style->init(this);
    show();
}

bool TeleporterStation::canFocusUse(Tarrow* tarrow) {
    auto pod = teleporter();
    return hasTeleporter || (pod && pod->canUse(tarrow, Teleporter::HERE));
}
bool TeleporterStation::useHit(Tarrow* tarrow) {
    if (hasTeleporter) return use(tarrow);
    auto pod = teleporter();
    return pod && pod->use(tarrow, Teleporter::HERE);
}
void TeleporterStation::pressed(Tarrow*, int) { child<Sound>("PressSound")->startSound(); }
void TeleporterStation::used(Tarrow* tarrow, int what) {
    // The machine of the player who pressed has already played the sound.
    if (tarrow && !tarrow->isPlayedHere()) pressed(tarrow, what);
    hasTeleporter = false;
    child<Sound>("PickupSound")->startSound();
    handOut("teleporter", tarrow);
    show();
}

void TeleporterStation::show() { child<Node2D>("Pod")->setVisible(hasTeleporter); }
void TeleporterStation::frame(double) {
    auto pod = teleporter();
    // Without a pod the glow is 0, which hides the effect and stops the particles.
    double glow = pod ? pod->glow(true) : 0;
    child<Node2D>("ChargingEffect")->setOpacity(glow);
    child<Particles>("AppearParticles")->setEmitting(glow > 0);
}

void TeleporterStation::keep(SaveRecord& save) {
    CellarGadget::keep(save);
    save("hasTeleporter", hasTeleporter);
    // A station that isn't in the tree yet gets its picture from onReady.
    if (save.isReading() && isInTree()) show();
}
