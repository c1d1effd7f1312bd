// The session: how the game is played and with whom. Playing alone is a session too, in which this machine is
// the host and nobody else is there, so one code serves all ways to play:
//
//   if (Network->is_server()) ...                              // the host decides
//   Network->rpc_server(remote(this, &Drops::take, dropId));   // everybody else asks it
//   Network->rpc_if_state(remote(this, &Map::crack, cell), LEVEL_STAGE_SYNC, HERE_TOO);
#pragma once
#include "engine/net/Call.h"
#include "engine/scene/Service.h"
#include "systems/network/ConnectionState.h"

enum MultiplayerMode { // the numbers stand in run saves
    OFFLINE_SINGLEPLAYER,
    ONLINE_ENET,
    ONLINE_PLATFORM,
    ONLINE_CROSSPLAY,
    OFFLINE_SPLITSCREEN,
};
constexpr bool HERE_TOO = true; // the call runs on this peer as well, first

struct Client { // another peer: on the host each client, on a client the host and the other clients
    int peer_id = 0;
    ConnectionState connection_state = HANDSHAKE; // as it told last
};

class NetworkService : public Node {
    NODE(NetworkService, Node)
public:
    using enum MultiplayerMode;
    using enum ConnectionState;
    static constexpr double NETWORK_POSITION_TICK_RATE = STEP; // seconds a tick

    // ---- how we play, and who this is ----
    MultiplayerMode multiplayer_mode = OFFLINE_SINGLEPLAYER;
    int peerId() const;     // the host has 1, alone too
    bool is_server() const; // also whenever we play offline
    bool is_client() const { return !is_server(); }
    bool is_offline_mode() const {
        return multiplayer_mode == OFFLINE_SINGLEPLAYER || multiplayer_mode == OFFLINE_SPLITSCREEN;
    }

    // ---- the others, in the order in which they came ----
    std::vector<std::shared_ptr<Client>> clients;
    std::vector<int> peersIn(ConnectionStates states) const;
    ConnectionState local_connection_state = HANDSHAKE;
    void update_local_connection_state(ConnectionState state); // tells them all

    // ---- calls to whom they concern, made with remote(node, &Class::operation, arguments...) ----
    void rpc_for_states(const Call& call, ConnectionStates states, bool hereToo = false) const;
    void rpc_if_state(const Call& call, ConnectionState state, bool hereToo = false) const {
        rpc_for_states(call, state, hereToo);
    }
    void rpc_server(const Call& call) const { call.toHost(); } // runs here if we are the host
    void rpc_or_local(int peerId, const Call& call) const { call.to(peerId); }

    // ---- the tick: counts the steps, and is heard once a frame, behind everything that moves ----
    int64_t tick_count = 0;
    Signal<int64_t> network_tick;

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    int64_t tick_process_frame = -1;
};

inline Service<NetworkService> Network;
