// Another peer of the session. On a client these are the host and the other clients, on the host all clients
// that it has accepted.
#pragma once
#include "engine/core/Value.h"
#include "game/mine/Placements.h"
#include "systems/network/ConnectionState.h"

struct Client {
    Client(int peer = 0, ConnectionState state = CONNECTING) : peer_id(peer), connection_state(state) {}
    int peer_id;
    ConnectionState connection_state; // the state that the peer has reported last
    bool isInDeviceSelectionScreen() const { return DEVICE_SELECTION_STATES.has(connection_state); }

    // ---- only on the host: what the client has told about itself ----
    struct HandshakeData {
        int network_version = 0;
        std::string version, platform_id, mods;
        bool crossplay = false;
    } handshake_data;
    bool has_asked = false;                // true once it has asked to join
    bool crossplay_dialog_pending = false; // true while its player is asked about crossplay
    int64_t second = 0; // the second in which its last report came; only a few are allowed in each
    int reports = 0;    // number of reports in `second`

    // ---- only on the host: sends data to this client. Large data takes several frames, see Chunker.h ----
    void start_stage(const std::string& name, const List& data = {}) const;
    void full_data_sync() const; // sends all properties
    void sync_ticks(int64_t ticks) const;
    void set_map_data(const Dict& layers) const;
    void set_landmark_data(const std::vector<std::string>& biomes, const Placements& chamberPlacements,
                           const Placements& cavePlacements) const;
    void set_upgrade_data(const Dict& upgradeData) const;
    void set_gadgets(const Dict& gadgetIds) const; // the gadgets of each team or player id
    void set_tile_state_data(const Bytes& states) const;
    void set_chamber_ids(const Dict& chamberIds) const;
    void session_ended() const;

    void accept_handshake(int64_t ticks, bool crossplay) const;
    void reject_handshake(const std::string& reason) const;
    void mods_mismatch(const std::string& expected) const;
    void show_crossplay_system_popup() const;
};
