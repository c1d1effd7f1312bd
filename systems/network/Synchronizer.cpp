/*
 * Carries an object's data from the peer with authority to the others. The first entry into the
 * tree picks the call for deltas and connects to the network tick. On each tick, data for one
 * client after another is written into the same packet and sent by a remote call. The receiving
 * methods share take(), which sets serverTick before it runs the setter of the derived class.
 * `initalSyncs` decides whether a peer gets initial data or deltas.
 */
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
        .field("periodic_full_syncs", &Synchronizer::periodicFullSyncs)
        .field("ticks_between_full_sync", &Synchronizer::ticksBetweenFullSync)
        .remote("_reliable_remote_set_data", &Synchronizer::reliableRemoteSetData, FromOwner)
        .accepts(tickNumber)
        .remote("_unreliable_remote_set_data", &Synchronizer::unreliableRemoteSetData, FromOwner | Unreliable)
        .accepts(tickNumber)
        .remote("_remote_set_initial_data", &Synchronizer::remoteSetInitialData, FromOwner)
        .accepts(tickNumber)
        .remote("_remote_set_full_sync_data", &Synchronizer::remoteSetFullSyncData, FromOwner)
        .accepts(tickNumber);
}

// Uses signals instead of onEnter and onLeave, so that derived classes can override those freely.
Synchronizer::Synchronizer() : tpsUpdate(Program::current->microseconds() + TPS_UPDATE_TIME) {
    entered.connect(this, &Synchronizer::arrive);
    leaving.connect(this, [this] { paused = true; });
}

void Synchronizer::arrive() {
    paused = false;
    // On a later entry the signal is still connected, as leaving just pauses. Connecting again
    // would send everything twice a tick.
    if (remoteDataCall) return;
    remoteDataCall = reliable ? &Synchronizer::reliableRemoteSetData : &Synchronizer::unreliableRemoteSetData;
    ticksUntilFullSync = ticksBetweenFullSync;
    Network->networkTick.connect(this, &Synchronizer::onNetworkTick);
}

// ---- sending ----

void Synchronizer::onNetworkTick(int64_t tick) {
    if (paused || authority() != Network->peerId()) return;
    markTick();
    prepareData();

    // The countdown starts at `ticksBetweenFullSync` and falls by one on ticks without a full
    // sync. With 300, that many ticks lie between two full syncs.
    bool fullSync = fullSyncNextTick || (periodicFullSyncs && ticksUntilFullSync <= 0);
    auto& clients = Network->clients;
    const auto here = Network->localConnectionState;
    auto hasLeft = [&](int peer) {
        return std::ranges::none_of(clients, [&](auto& client) { return client->peerId == peer; });
    };
    // A peer that is forgotten here gets initial data again if it comes back with the same id.
    if (initalSyncs.size() > clients.size()) std::erase_if(initalSyncs, hasLeft);
    for (auto& client : clients) {
        if (!targetConnectionStates.has(client->connectionState)) continue;
        // A peer that is still in the previous stage has no copy yet, so its initial data would be lost.
        if (areApart(client->connectionState, here)) continue;
        int peer = client->peerId;
        packet.clear();
        if (!hasInitialData(peer)) {
            // Noted even if the initial data turns out empty and isn't sent, so the next tick goes
            // on to deltas.
            initalSyncs.push_back(peer);
            getInitialData(peer, packet);
            send(&Synchronizer::remoteSetInitialData, peer, tick);
            continue;
        }
        if (fullSync) {
            // Cleared once a client with initial data is reached, so the request waits if there is
            // none yet. The local `fullSync` keeps its value for the other clients of this tick.
            fullSyncNextTick = false;
            getFullSyncData(peer, packet);
            // an object without data for a full sync has none for a delta either
            if (packet.isEmpty()) continue;
            // The packet must be emptied after this, or the delta would repeat these bytes.
            send(&Synchronizer::remoteSetFullSyncData, peer, tick);
            packet.clear();
        }
        getDeltaData(peer, packet);
        send(remoteDataCall, peer, tick);
    }
    if (periodicFullSyncs) ticksUntilFullSync = fullSync ? ticksBetweenFullSync : ticksUntilFullSync - 1;
}
bool Synchronizer::hasInitialData(int peerId) const {
    return std::ranges::find(initalSyncs, peerId) != initalSyncs.end();
}
void Synchronizer::send(Taker taker, int peerId, int64_t tick) {
    if (!packet.isEmpty()) remote(this, taker, tick, packet.data).to(peerId);
}
void Synchronizer::manualTick() { onNetworkTick(Network->tickCount); }

void Synchronizer::networkRpc(const Call& call, bool hereToo) const {
    if (targetConnectionStates.empty())
        Program::current->log.warn("Synchronizer has no target connection states.");
    Network->rpcForStates(call, targetConnectionStates, hereToo);
}

// ---- receiving ----

void Synchronizer::take(int64_t tick, Bytes& bytes, Setter setter) {
    serverTick = tick;
    auto in = PackedByteStream::fromBytes(std::move(bytes));
    (this->*setter)(in);
    markTick();
}
void Synchronizer::reliableRemoteSetData(int64_t tick, Bytes bytes) {
    take(tick, bytes, &Synchronizer::setDeltaData);
}
void Synchronizer::unreliableRemoteSetData(int64_t tick, Bytes bytes) {
    // With serverTick 100, ticks 71 to 99 are dropped as overtaken, and 70 or less counts as a
    // sender that was set back. Tick 100 itself passes, since a full sync and a delta are sent
    // with the same tick.
    bool isOvertaken = tick < serverTick && tick > serverTick - MOST_TICKS_LATE;
    if (!isOvertaken) take(tick, bytes, &Synchronizer::setDeltaData);
}
void Synchronizer::remoteSetInitialData(int64_t tick, Bytes bytes) {
    take(tick, bytes, &Synchronizer::setInitialData);
}
void Synchronizer::remoteSetFullSyncData(int64_t tick, Bytes bytes) {
    take(tick, bytes, &Synchronizer::setFullSyncData);
}

void Synchronizer::markTick() {
    ++tpsTicks;
    int64_t now = Program::current->microseconds();
    if (now <= tpsUpdate) return;
    // The ticks counted since the last update become the new rate, and counting starts again at 0.
    tps = std::exchange(tpsTicks, 0);
    tpsUpdate = now + TPS_UPDATE_TIME;
}
