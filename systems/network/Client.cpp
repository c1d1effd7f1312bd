/*
 * The host's side of the calls to one client: each method wraps its data into a call of a
 * NetworkService operation and addresses it to `peerId`. Data that can grow large goes through the
 * chunker, where it may wait for its turn; short messages are sent directly and can therefore
 * arrive before data that was handed over earlier.
 */
#include "systems/network/Client.h"
#include "engine/core/ByteForm.h"
#include "engine/io/Packing.h"
#include "systems/data/Data.h"
#include "systems/data/DataSynchronizer.h"
#include "systems/network/Chunker.h"
#include "systems/network/Network.h"

namespace {
using N = NetworkService;

// The call that runs this operation of `Network` on the client.
template <class... Wanted, class... Given> Call call(void (N::*operation)(Wanted...), Given&&... given) {
    return remote(Network.get(), operation, std::forward<Given>(given)...);
}
// Sends the unpacked size along, because the client's `unpack` needs it besides the packed bytes.
Call packed(void (N::*operation)(int64_t, Bytes), const Dict& content) {
    Bytes plain = toBytes(content);
    return call(operation, plain.size(), pack(plain));
}
} // namespace

// Waits just for copies of the properties that are already queued, so call `fullDataSync` before
// this, not after.
void Client::startStage(const std::string& name, const List& data) const {
    Network->chunker->send(peerId, Chunker::START_STAGE, call(&N::remoteStartStage, name, data));
}
// May be called at every change of the client's state: a copy that still waits with no slice sent
// is replaced by this newer one, so they don't pile up.
void Client::fullDataSync() const {
    Data->synchronizer->markInitial(peerId);
    Network->chunker->send(peerId, Chunker::DATA_FULL_SYNC,
                           packed(&N::remoteFullDataSync, Data->serialize()));
}
// Goes around the chunker, since a count that waited in a queue would be out of date on arrival.
void Client::syncTicks(int64_t ticks) const { call(&N::remoteSyncTicks, ticks).to(peerId); }
void Client::setMapData(const Dict& layers) const {
    Network->chunker->send(peerId, Chunker::SET_MAP_DATA, packed(&N::remoteSetMapData, layers));
}
void Client::setLandmarkData(const std::vector<std::string>& biomes, const Placements& chamberPlacements,
                             const Placements& cavePlacements) const {
    // Call arguments are plain values, so the placements travel as a Dict of cells by id; the
    // client turns them back into Placements.
    auto plain = [](const Placements& placements) {
        Dict dict;
        for (auto& [id, cells] : placements) dict.set(id, cells);
        return dict;
    };
    Network->chunker->send(
        peerId, Chunker::SET_LANDMARK_DATA,
        call(&N::remoteSetLandmarkData, biomes, plain(chamberPlacements), plain(cavePlacements)));
}
void Client::setUpgradeData(const Dict& upgradeData) const {
    Network->chunker->send(peerId, Chunker::SET_UPGRADE_DATA, packed(&N::remoteSetUpgradeData, upgradeData));
}
void Client::setGadgets(const Dict& gadgetIds) const {
    Network->chunker->send(peerId, Chunker::SET_GADGETS, call(&N::remoteSetGadgets, gadgetIds));
}
// May be sent before the client's level is complete: the client keeps the states, like the gadgets
// above, until it is built.
void Client::setTileStateData(const Bytes& states) const {
    Network->chunker->send(peerId, Chunker::SET_TILE_STATE_DATA, call(&N::remoteSetTileStateData, states));
}
void Client::setChamberIds(const Dict& chamberIds) const {
    call(&N::remoteSetChamberIds, chamberIds).to(peerId);
}
// Makes the client close its session with the message that the game is already decided.
void Client::sessionEnded() const { call(&N::remoteRejectDueGameEnd).to(peerId); }

void Client::acceptHandshake(int64_t ticks, bool crossplay) const {
    call(&N::remoteAcceptHandshake, ticks, crossplay).to(peerId);
}
void Client::rejectHandshake(const std::string& reason) const {
    call(&N::remoteRejectHandshake, reason).to(peerId);
}
void Client::modsMismatch(const std::string& expected) const {
    call(&N::remoteModsMismatch, expected).to(peerId);
}
void Client::showCrossplaySystemPopup() const { call(&N::remoteShowCrossplaySystemPopup).to(peerId); }
