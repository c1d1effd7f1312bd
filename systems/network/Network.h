// The session: how the game is played and with whom.
#pragma once
#include "engine/net/Net.h"
#include "engine/scene/Service.h"

class NetworkService : public Node {
    NODE(NetworkService, Node)
public:
    // The numbers stand in run saves.
    enum MultiplayerMode {
        OFFLINE_SINGLEPLAYER,
        ONLINE_ENET,
        ONLINE_PLATFORM,
        ONLINE_CROSSPLAY,
        OFFLINE_SPLITSCREEN
    };
    // In which phase of which stage a peer is. The numbers travel; their order is not that of the road.
    enum ConnectionState {
        CONNECTING,
        STAGE_TRANSITION,
        LOADOUT_STAGE_SPAWN,
        LOADOUT_STAGE_SYNC,
        LEVEL_STAGE_MAP_DATA,
        LEVEL_STAGE_SPAWN,
        LEVEL_STAGE_SYNC,
        HANDSHAKE,
        DEVICE_SELECTION_CLIENT_ONLY,
        DEVICE_SELECTION_STAGE_SPAWN,
        DEVICE_SELECTION_STAGE_SYNC,
    };

    MultiplayerMode multiplayer_mode = OFFLINE_SINGLEPLAYER;
    ConnectionState local_connection_state = HANDSHAKE;

    int peerId() const { return net().ownId(); } // of this peer; the host has 1
    bool is_server() const { return net().isHost(); }
    bool is_client() const { return !is_server(); }
    bool is_offline_mode() const {
        return multiplayer_mode == OFFLINE_SINGLEPLAYER || multiplayer_mode == OFFLINE_SPLITSCREEN;
    }
    // The other peers in one of these states.
    std::vector<int> peersIn(std::initializer_list<ConnectionState> states) const;
    void update_local_connection_state(ConnectionState state) { local_connection_state = state; }
};

inline Service<NetworkService> Network;
