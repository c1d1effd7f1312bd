#include "systems/network/Synchronizer.h"
#include "engine/net/Net.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include <algorithm>

namespace {
constexpr int64_t MOST_TICKS_LATE = 30; // a packet even later means that the sender's tick was set back
}

REGISTER(Synchronizer, c) {
    c.field("target_connection_states", &Synchronizer::targetNames, &Synchronizer::setTargetNames)
        .field("reliable", &Synchronizer::reliable)
        .field("periodic_full_syncs", &Synchronizer::periodic_full_syncs)
        .field("ticks_between_full_sync", &Synchronizer::ticks_between_full_sync)
        .remote("_reliable_remote_set_data", &Synchronizer::_reliable_remote_set_data, FromOwner)
        .accepts(tickCount)
        .remote("_unreliable_remote_set_data", &Synchronizer::_unreliable_remote_set_data,
                FromOwner | Unreliable)
        .accepts(tickCount)
        .remote("_remote_set_initial_data", &Synchronizer::_remote_set_initial_data, FromOwner)
        .accepts(tickCount)
        .remote("_remote_set_full_sync_data", &Synchronizer::_remote_set_full_sync_data, FromOwner)
        .accepts(tickCount);
}

// Uses signals instead of onEnter and onLeave, so that derived classes can override those freely.
Synchronizer::Synchronizer() : _tps_update(Program::current->microseconds() + TPS_UPDATE_TIME) {
    entered.connect(this, &Synchronizer::arrive);
    leaving.connect(this, [this] { paused = true; });
}

void Synchronizer::arrive() {
    paused = false;
    if (remote_data_call) return;
    remote_data_call =
        reliable ? &Synchronizer::_reliable_remote_set_data : &Synchronizer::_unreliable_remote_set_data;
    ticks_until_full_sync = ticks_between_full_sync;
    Network->network_tick.connect(this, &Synchronizer::on_network_tick);
}

// ---- sending ----

void Synchronizer::on_network_tick(int64_t tick) {
    if (paused || authority() != Network->peerId()) return;
    markTick();
    prepare_data();

    bool fullSync = full_sync_next_tick || (periodic_full_syncs && ticks_until_full_sync <= 0);
    for (auto& client : Network->clients) {
        if (!target_connection_states.has(client->connection_state)) continue;
        int peer = client->peer_id;
        packet.clear();
        if (!hasInitialData(peer)) {
            inital_syncs.push_back(peer);
            get_initial_data(peer, packet);
            send(&Synchronizer::_remote_set_initial_data, peer, tick);
            continue;
        }
        if (fullSync) {
            full_sync_next_tick = false;
            get_full_sync_data(peer, packet);
            if (packet.is_empty()) continue; // a peer that got no initial data gets no delta either
            send(&Synchronizer::_remote_set_full_sync_data, peer, tick);
            packet.clear();
        }
        get_delta_data(peer, packet);
        send(remote_data_call, peer, tick);
    }
    if (periodic_full_syncs)
        ticks_until_full_sync = fullSync ? ticks_between_full_sync : ticks_until_full_sync - 1;
}
bool Synchronizer::hasInitialData(int peerId) const {
    return std::ranges::find(inital_syncs, peerId) != inital_syncs.end();
}
void Synchronizer::send(Taker taker, int peerId, int64_t tick) {
    if (!packet.is_empty()) remote(this, taker, tick, packet.data).to(peerId);
}
void Synchronizer::manual_tick() { on_network_tick(Network->tick_count); }

void Synchronizer::network_rpc(const Call& call, bool hereToo) const {
    if (target_connection_states.empty())
        Program::current->log.warn("Synchronizer has no target connection states.");
    Network->rpc_for_states(call, target_connection_states, hereToo);
}

// ---- receiving ----

void Synchronizer::take(int64_t tick, Bytes& bytes, Setter setter) {
    server_tick = tick;
    auto in = PackedByteStream::from_bytes(std::move(bytes));
    (this->*setter)(in);
    markTick();
}
void Synchronizer::_reliable_remote_set_data(int64_t tick, Bytes bytes) {
    take(tick, bytes, &Synchronizer::set_delta_data);
}
void Synchronizer::_unreliable_remote_set_data(int64_t tick, Bytes bytes) {
    bool isOvertaken = tick < server_tick && tick > server_tick - MOST_TICKS_LATE;
    if (!isOvertaken) take(tick, bytes, &Synchronizer::set_delta_data);
}
void Synchronizer::_remote_set_initial_data(int64_t tick, Bytes bytes) {
    take(tick, bytes, &Synchronizer::set_initial_data);
}
void Synchronizer::_remote_set_full_sync_data(int64_t tick, Bytes bytes) {
    take(tick, bytes, &Synchronizer::set_full_sync_data);
}

void Synchronizer::markTick() {
    ++_tps_ticks;
    int64_t now = Program::current->microseconds();
    if (now <= _tps_update) return;
    _tps = std::exchange(_tps_ticks, 0);
    _tps_update = now + TPS_UPDATE_TIME;
}
