/*
 * Lets one press place an eye and a later press bring the wearer back to it, after which a
 * cooldown runs. A press goes from `executeSpecial2` on the player's machine to
 * `serverExecuteSpecial2`, where the host tests it again and sends the outcome to the peers and
 * itself through `forAll`. Shrinking and arrival are separate steps: `physicsStep` on the host
 * counts the time between them, and an abort ends in the same `remoteCompleteTeleport`. The
 * cooldown and the presence of the eye are properties under the player's id, which the host
 * writes.
 */
#include "content/gadgets/onewayteleporter/OneWayTeleporter.h"
#include "content/gadgets/onewayteleporter/TeleporterEye.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Audio.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Synchronizer.h"

REGISTER(OneWayTeleporter, c) {
    // `askForEye` has no ownership test, because a peer that joins also needs the eyes of other
    // players.
    c.remote("serverExecuteSpecial2", &OneWayTeleporter::serverExecuteSpecial2, FromMember)
        .onlyIf(&OneWayTeleporter::isSendersOwn)
        .remote("serverAbort", &OneWayTeleporter::serverAbort, FromMember)
        .onlyIf(&OneWayTeleporter::isSendersOwn)
        .remote("askForEye", &OneWayTeleporter::askForEye, FromMember)
        .remote("placeEye", &OneWayTeleporter::placeEye, FromHost)
        .remote("createTeleporterEye", &OneWayTeleporter::createTeleporterEye, FromHost)
        .remote("executeSpecial2Teleport", &OneWayTeleporter::executeSpecial2Teleport, FromHost)
        .remote("remoteCompleteTeleport", &OneWayTeleporter::remoteCompleteTeleport, FromHost)
        .remote("playErrorSound", &OneWayTeleporter::playErrorSound, FromHost);
}

namespace {
constexpr double SHRINK_SECONDS = 0.5, GROWTH_SECONDS = 0.5, GROWTH_DELAY_SECONDS = 0.3;
constexpr double HIGHEST_EYE_Y = 50;
constexpr std::string_view COOLDOWN = ".tarrow.onewayteleportercooldown",
                           PRESENT = ".tarrow.onewayteleporterportalpresent";
} // namespace

double OneWayTeleporter::restOf(const std::string& playerId, const std::string& teamId) {
    // `isNone` tells a missing property from one that is 0, so a cave teleporter with a cooldown
    // of 0 does not fall back to the team's value.
    Value own = Data->ofOr(playerId, OWN_REST, {});
    return own.isNone() ? Data->ofOr(teamId, ".tarrow.onewayteleportermaxcooldown", 0).real() : own.real();
}

Tarrow* OneWayTeleporter::wearer() const { return as<Tarrow>(parent()); }
bool OneWayTeleporter::isSendersOwn() const { return Network->senderControls(playerId); }
TeleporterEye* OneWayTeleporter::eye() const {
    // An eye leaves this group as soon as it is used, so it no longer counts here while its sprite
    // still shrinks.
    auto placed = tree().group(TeleporterEye::groupOf(playerId));
    return placed.empty() ? nullptr : as<TeleporterEye>(placed[0]);
}
bool OneWayTeleporter::isReady() const {
    return !teleporting && !wearer()->disabled && Data->ofOr(playerId, COOLDOWN, 0).real() <= 0;
}
void OneWayTeleporter::forAll(const Call& call) const { child<Synchronizer>()->networkRpc(call, HERE_TOO); }

void OneWayTeleporter::onReady() {
    // An existing cooldown is left alone, so setting up the teleporter again does not make it
    // ready early.
    if (Network->isServer() && !Data->has(playerId, COOLDOWN)) Data->apply(playerId, COOLDOWN, 0.0);
    Data->follow(this, playerId + std::string(PRESENT), &OneWayTeleporter::setPresent);
    Level->addTutorial(this, "onewayteleporter", playerId);
}
void OneWayTeleporter::frame(double dt) {
    if (!Network->isServer()) return;
    bool isPlaced = eye();
    // The default is the opposite of the present state, so a missing property differs too and gets
    // written.
    if (isPlaced != bool(Data->ofOr(playerId, PRESENT, !isPlaced))) Data->apply(playerId, PRESENT, isPlaced);
    double left = Data->ofOr(playerId, COOLDOWN, 0).real();
    if (left <= 0 || GameWorld->softPaused(teamId)) return;
    // A shorter cooldown that the team buys while the teleporter recharges counts at once.
    left = std::min(left, restOf(playerId, teamId));
    // With `cycleSpeed` 2, a frame of 0.5 seconds takes off 1 second; if only 0.3 are left, the
    // result is 0 and not -0.7.
    Data->apply(playerId, COOLDOWN, std::max(0.0, left - dt * GameWorld->cycleSpeed));
}

// ---- a press ----

bool OneWayTeleporter::executeSpecial2(Tarrow* tarrow) {
    if (tarrow != parent() || GameWorld->paused) return false;
    // Testing here first gives the error sound without a trip to the host. The host repeats the
    // test, since its state may differ by the time the request arrives.
    if (!isReady()) return playErrorSound(), false;
    child<Sound>("PressSound")->startSound();
    child<Synchronizer>()->rpcServer(remote(this, &OneWayTeleporter::serverExecuteSpecial2));
    return true;
}
void OneWayTeleporter::playErrorSound() { Audio->sound("gui_err"); }

void OneWayTeleporter::serverExecuteSpecial2() {
    if (!Network->isServer()) return;
    if (GameWorld->paused) return;
    Vec2 place = wearer()->globalPosition();
    // An existing eye comes first, so a second press returns to it and cannot place another. Only
    // placing depends on where the wearer is: outside the kolv and deeper than `HIGHEST_EYE_Y`, so
    // a y of exactly 50 is refused.
    if (isReady() && eye())
        forAll(remote(this, &OneWayTeleporter::executeSpecial2Teleport));
    else if (isReady() && !wearer()->getIsInsideKolv() && place.y > HIGHEST_EYE_Y)
        forAll(remote(this, &OneWayTeleporter::createTeleporterEye, place));
    else
        remote(this, &OneWayTeleporter::playErrorSound).to(net().sender());
}

// The machine of the player who pressed has already played this sound.
void OneWayTeleporter::soundPress() {
    if (!wearer()->isPlayedHere()) child<Sound>("PressSound")->startSound();
}
void OneWayTeleporter::createTeleporterEye(Vec2 place) {
    soundPress();
    placeEye(place);
    if (auto placed = eye()) placed->child<Sound>("PlacedSound")->startSound();
}
void OneWayTeleporter::placeEye(Vec2 place) {
    // A peer may hear of the same eye twice, from the press and from its own question; the second
    // message then changes nothing.
    if (!Level->map || eye()) return;
    auto placed = makeScene<TeleporterEye>("content/gadgets/onewayteleporter/TeleporterEye");
    placed->teamId = teamId;
    // Peers exchange global positions, but the eye becomes a child of the map and needs a local
    // one.
    placed->setPosition(Level->map->toLocal(place));
    placed->serve(playerId);
    Level->map->add(placed);
}

// The eye marks the place to which its player can return. A peer that joins learns from the property that
// there is one, and asks the host where.
void OneWayTeleporter::setPresent(bool isPresent) {
    if (isPresent && !eye() && !Network->isServer()) remote(this, &OneWayTeleporter::askForEye).toHost();
}
void OneWayTeleporter::askForEye() {
    // The eye may be used up before the question arrives; then no answer is sent.
    auto placed = Network->isServer() ? eye() : nullptr;
    if (placed) remote(this, &OneWayTeleporter::placeEye, placed->globalPosition()).to(net().sender());
}

// ---- the return to the eye: the host's clock ends it, so that all peers agree ----

void OneWayTeleporter::executeSpecial2Teleport() {
    auto goal = eye();
    if (!goal) return;
    soundPress();
    teleporting = true;
    timeLeft = SHRINK_SECONDS;
    wearer()->startTeleportation(this, SHRINK_SECONDS, wearer()->globalPosition(), goal->globalPosition(),
                                 true, true);
}
void OneWayTeleporter::physicsStep(double dt) {
    // The order of the tests matters: `timeLeft` falls only on the host and only during a
    // teleport. Four steps of 0.125 seconds use up the 0.5.
    if (teleporting && Network->isServer() && (timeLeft -= dt) <= 0)
        forAll(remote(this, &OneWayTeleporter::remoteCompleteTeleport, false));
}

void OneWayTeleporter::tarrowWantsToAbort(Tarrow*) {
    if (teleporting) child<Synchronizer>()->rpcServer(remote(this, &OneWayTeleporter::serverAbort));
}
void OneWayTeleporter::serverAbort() {
    if (teleporting && Network->isServer())
        forAll(remote(this, &OneWayTeleporter::remoteCompleteTeleport, true));
}

void OneWayTeleporter::remoteCompleteTeleport(bool abort) {
    Tarrow* tarrow = wearer();
    auto goal = eye();
    teleporting = false;
    tarrow->teleportComplete();
    // An abort, or an eye that is gone, gives the wearer its size back where it is. No cooldown
    // starts and an existing eye stays usable.
    if (abort || !goal) {
        tarrow->grow(0);
        if (Level->viewports) Level->viewports->abortTeleportAnimation(tarrow);
        return;
    }
    tarrow->grow(GROWTH_SECONDS, GROWTH_DELAY_SECONDS);
    tarrow->teleport(goal->globalPosition());
    // This takes the eye out of its group, so its position has to be read before, and the host's
    // next `frame` reports it as gone.
    goal->onUsed();
    if (Network->isServer()) Data->apply(playerId, COOLDOWN, restOf(playerId, teamId));
}
