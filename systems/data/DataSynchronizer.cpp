#include "systems/data/DataSynchronizer.h"
#include "engine/core/ByteForm.h"
#include "engine/net/Net.h"
#include "systems/data/Data.h"
#include "systems/network/Chunker.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(DataSynchronizer, c) {}

// Changes must be sent reliably, as each is sent only once.
void DataSynchronizer::onBuilt() {
    reliable = true;
    targetConnectionStates = SYNC_STATES;
}

// ---- the host ----

void DataSynchronizer::onNetworkTick(int64_t tick) {
    if (paused || !Network->isServer()) return;
    markTick();
    prepareData();
    for (auto& client : Network->clients) {
        int peer = client->peerId;
        if (!targetConnectionStates.has(client->connectionState)) continue;
        if (!hasInitialData(peer)) {
            client->fullDataSync();
            continue;
        }
        // Waits while a whole copy is being sent in pieces: its older values would overwrite these changes.
        if (Network->chunker->isSending(peer, {Chunker::DATA_FULL_SYNC, Chunker::DATA_DELTA_SYNC})) continue;
        PackedByteStream changes;
        getDeltaData(peer, changes);
        if (!changes.isEmpty())
            Network->chunker->send(
                peer, Chunker::DATA_DELTA_SYNC,
                remote(this, &DataSynchronizer::reliableRemoteSetData, tick, changes.data));
    }
}

void DataSynchronizer::prepareData() {
    if (Network->clients.empty()) return Data->forgetChanges();
    auto keys = Data->takeChanges();
    for (auto& client : Network->clients)
        if (hasInitialData(client->peerId))
            for (auto& key : keys)
                if (auto value = Data->all().find(key)) changesByPeerId[client->peerId].set(key, *value);
}

// Skips properties that were deleted while they waited: before each run the host resets its data. The whole
// copy that a client gets in the next stage deletes them there, too.
void DataSynchronizer::getDeltaData(int peerId, PackedByteStream& out) {
    auto changes = changesByPeerId.extract(peerId);
    if (!changes) return;
    for (auto& key : changes.mapped().keys())
        if (!Data->has(key.text())) changes.mapped().erase(key);
    if (!changes.mapped().empty()) out.encodeVar(changes.mapped());
}
void DataSynchronizer::getInitialData(int, PackedByteStream& out) { out.encodeVar(Data->serialize()); }

void DataSynchronizer::copyToAll() {
    Data->forgetChanges();
    changesByPeerId.clear();
    for (auto& client : Network->clients) client->fullDataSync();
}

void DataSynchronizer::markInitial(int peerId) {
    if (!hasInitialData(peerId)) initalSyncs.push_back(peerId);
}

// ---- the client ----

void DataSynchronizer::setDeltaData(PackedByteStream& in) {
    Value changes = in.decodeVar();
    if (!in.ok() || !changes.isDict() || !isFinite(changes)) return net().refuse("properties", "malformed");
    for (auto& [key, value] : changes.dict()) Data->serverApply(key.text(), value);
}
void DataSynchronizer::setInitialData(PackedByteStream& in) {
    Value table = in.decodeVar();
    if (in.ok() && table.isDict() && isFinite(table)) Data->replaceAll(table.dict());
}
