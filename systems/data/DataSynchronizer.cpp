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
    target_connection_states = SYNC_STATES;
}

// ---- the host ----

void DataSynchronizer::on_network_tick(int64_t tick) {
    if (paused || !Network->is_server()) return;
    markTick();
    prepare_data();
    for (auto& client : Network->clients) {
        int peer = client->peer_id;
        if (!target_connection_states.has(client->connection_state)) continue;
        if (!hasInitialData(peer)) {
            client->full_data_sync();
            continue;
        }
        // Wait while a whole copy is being sent in pieces: its older values would overwrite this change.
        if (Network->chunker->isSending(peer, {Chunker::DATA_FULL_SYNC, Chunker::DATA_DELTA_SYNC})) continue;
        PackedByteStream changes;
        get_delta_data(peer, changes);
        if (!changes.is_empty())
            Network->chunker->send(
                peer, Chunker::DATA_DELTA_SYNC,
                remote(this, &DataSynchronizer::_reliable_remote_set_data, tick, changes.data));
    }
}

void DataSynchronizer::prepare_data() {
    if (Network->clients.empty()) return Data->forgetChanges();
    auto keys = Data->takeChanges();
    for (auto& client : Network->clients)
        if (hasInitialData(client->peer_id))
            for (auto& key : keys)
                if (auto value = Data->all().find(key)) changes_by_peer_id[client->peer_id].set(key, *value);
}

// Skips keys that were deleted while they waited, as at the end of a run: the client deletes them itself.
void DataSynchronizer::get_delta_data(int peerId, PackedByteStream& out) {
    auto changes = changes_by_peer_id.extract(peerId);
    if (!changes) return;
    for (auto& key : changes.mapped().keys())
        if (!Data->has(key.text())) changes.mapped().erase(key);
    if (!changes.mapped().empty()) out.encode_var(changes.mapped());
}
void DataSynchronizer::get_initial_data(int, PackedByteStream& out) { out.encode_var(Data->serialize()); }

void DataSynchronizer::copyToAll() {
    Data->forgetChanges();
    changes_by_peer_id.clear();
    for (auto& client : Network->clients) client->full_data_sync();
}

void DataSynchronizer::markInitial(int peerId) {
    if (!hasInitialData(peerId)) inital_syncs.push_back(peerId);
}

// ---- the client ----

void DataSynchronizer::set_delta_data(PackedByteStream& in) {
    Value changes = in.decode_var();
    if (!in.ok() || !changes.isDict() || !isFinite(changes)) return net().refuse("properties", "malformed");
    for (auto& [key, value] : changes.dict()) Data->server_apply(key.text(), value);
}
void DataSynchronizer::set_initial_data(PackedByteStream& in) {
    Value table = in.decode_var();
    if (in.ok() && table.isDict() && isFinite(table)) Data->replaceAll(table.dict());
}
