/*
 * Keeps the occupant of a station the same on all peers. A player's request goes to the host,
 * which checks it and sends an approval that each peer carries out, itself included. Releasing the
 * seat runs the same way from the player who holds it, or from the host if that player's Tarrow
 * leaves. A peer that doesn't know the Tarrow yet keeps the player's id and seats it on
 * registration. Joining peers get the occupant and the weapons in one packet.
 */
#include "content/kolv/station/StationSynchronizer.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/weapons/PrimaryWeapon.h"
#include "content/weapons/WeaponSynchronizer.h"
#include "engine/net/Net.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"

REGISTER(StationSynchronizer, c) {
    // Only the host can approve, and a release counts only if its sender controls the player in
    // the seat.
    c.remote("requestStationAuthority", &StationSynchronizer::requestStationAuthority, FromMember)
        .accepts(sendersPlayer)
        .remote("stationAuthorityApproved", &StationSynchronizer::stationAuthorityApproved, FromHost)
        .remote("releaseStationAuthority", &StationSynchronizer::releaseStationAuthority, FromMember)
        .onlyIf(&StationSynchronizer::isSendersSeat);
}

namespace {
constexpr int NOBODY = -1;

bool fights(const KolvStation& station) {
    return std::ranges::any_of(station.getControlledWeapons(), &PrimaryWeapon::started);
}
} // namespace

void StationSynchronizer::onReady() {
    station = as<KolvStation>(parent());
    Tarrows->tarrowRegistered.connect(this, &StationSynchronizer::tarrowRegistered);
}

// ---- asking ----

void StationSynchronizer::askForSeat(const std::string& playerId) {
    remote(this, &StationSynchronizer::requestStationAuthority, playerId).toHost();
}

void StationSynchronizer::requestStationAuthority(std::string playerId) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    bool mayHaveIt = tarrow && tarrow->teamId == station->teamId && !tarrow->isInsideStation &&
                     station->isVisible(); // the second station is hidden until it has been bought
    // A refused request gets no answer, so the asking peer simply stays unseated. The host seats
    // the player here too, so that a later request finds the seat taken.
    if (mayHaveIt && !station->getTarrowInStation())
        networkRpc(remote(this, &StationSynchronizer::stationAuthorityApproved, playerId), HERE_TOO);
}

void StationSynchronizer::stationAuthorityApproved(std::string playerId) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    // An unknown Tarrow leaves its id here for tarrowRegistered to try again; a known one ends the
    // waiting.
    awaitedPlayer = tarrow ? "" : playerId;
    if (!tarrow) return;
    // Only the host listens, so that a single peer announces the release.
    if (Network->isServer()) tarrow->leaving.connect(this, &StationSynchronizer::tarrowLeft, tarrow);
    station->seat(tarrow);
}
void StationSynchronizer::tarrowRegistered(Tarrow* tarrow) {
    // The id is passed by value, so the call can clear awaitedPlayer without losing it.
    if (!awaitedPlayer.empty() && tarrow->playerId == awaitedPlayer) stationAuthorityApproved(awaitedPlayer);
}

// ---- giving the seat back ----

void StationSynchronizer::giveSeatBack() {
    networkRpc(remote(this, &StationSynchronizer::releaseStationAuthority));
}

bool StationSynchronizer::isSendersSeat() const {
    Tarrow* tarrow = station->tarrowInStation;
    // While the Tarrow is unknown here, the awaited id stands in for it, so its player can still
    // release the seat.
    return Network->senderControls(tarrow ? tarrow->playerId : awaitedPlayer);
}
void StationSynchronizer::releaseStationAuthority() {
    Tarrow* tarrow = station->tarrowInStation;
    // Has to come before the return: a player who gets up before the Tarrow is known here would
    // otherwise be seated when it registers.
    awaitedPlayer.clear();
    if (!station->taken) return;
    if (tarrow) tarrow->exitStation();
    station->vacate();
    // Comes after the seat is vacated, because listeners such as StationInputProcessor react at
    // once.
    station->seatEnds();
    // A player who has left the game can't have stopped the weapons, so the host does.
    if (Network->isServer() && fights(*station))
        networkRpc(remote(station->kolv(), &Kolv::stopWeapons, station->getIndex()), HERE_TOO);
}

// Called when a Tarrow leaves the game. It may have left the seat long before.
void StationSynchronizer::tarrowLeft(Tarrow* tarrow) {
    if (station->tarrowInStation == tarrow)
        networkRpc(remote(this, &StationSynchronizer::releaseStationAuthority), HERE_TOO);
}

// ---- for peers that join ----

void StationSynchronizer::getInitialData(int peerId, PackedByteStream& out) {
    if (fights(*station)) // sent later, as this packet first has to create the weapons
        later(
            [this, peerId] { remote(station->kolv(), &Kolv::startWeapons, station->getIndex()).to(peerId); });
    Tarrow* tarrow = station->tarrowInStation;
    // Signed, so that NOBODY (-1) fits. setInitialData has to read everything in the order written
    // here.
    out.encodeS8(tarrow ? Utils::encodePlayerId(tarrow->playerId) : NOBODY);
    out.encodeU8(int64_t(station->getControlledWeapons().size()));
    for (auto weapon : station->getControlledWeapons()) out.encodeU32(weapon->UID);
    // The host sends the weapons' state, as the new peer may not know the player who steers them yet.
    station->weaponSynchronizer->getInitialData(peerId, out);
}

void StationSynchronizer::setInitialData(PackedByteStream& in) {
    int player = in.decodeS8();
    std::vector<int64_t> weapons(size_t(in.decodeU8()));
    for (auto& uid : weapons) uid = in.decodeU32();
    // Checked before anything is applied, so a packet cut short here adds no weapons and seats
    // nobody.
    if (!in.ok()) return net().refuse("the state of a station", "it is cut short");
    // Adds only weapons whose UID is missing here, so that none appears twice.
    for (int64_t uid : weapons)
        if (std::ranges::find(station->getControlledWeapons(), uid, &PrimaryWeapon::UID) ==
            station->getControlledWeapons().end())
            station->kolv()->remoteAddWeapon(uid, station);
    // The weapons have to exist by now, as their state follows in the packet.
    station->weaponSynchronizer->setInitialData(in);
    // Takes the same path as a live approval, including the wait for an unknown Tarrow.
    if (player != NOBODY) stationAuthorityApproved(Utils::decodePlayerId(player));
}
