#include "systems/network/Network.h"
#include "engine/net/Net.h"

REGISTER(NetworkService, c) {}

void NetworkService::onBuilt() {
    setPriority(255); // a packet holds what this step has made
    setStepping(false);
}

// ---- who ----

int NetworkService::peerId() const { return net().ownId(); }
bool NetworkService::is_server() const { return net().isHost(); }

std::vector<int> NetworkService::peersIn(ConnectionStates states) const {
    std::vector<int> peers;
    for (auto& client : clients)
        if (states.has(client->connection_state)) peers.push_back(client->peer_id);
    return peers;
}
void NetworkService::update_local_connection_state(ConnectionState state) { local_connection_state = state; }

void NetworkService::rpc_for_states(const Call& call, ConnectionStates states, bool hereToo) const {
    auto peers = peersIn(states);
    if (hereToo) peers.insert(peers.begin(), peerId());
    call.to(peers);
}

// ---- the tick ----

void NetworkService::physicsStep(double) {
    ++tick_count;
    int64_t frame = int64_t(Program::current->frames);
    if (std::exchange(tick_process_frame, frame) != frame) network_tick(tick_count);
}
