// Another peer of the session: on a client the host or another client, on the host a client, also one that
// still asks to join.
#pragma once
#include "engine/core/Value.h"
#include "game/mine/Placements.h"
#include "systems/network/ConnectionState.h"

struct Client {
    Client(int peer = 0, ConnectionState state = CONNECTING) : peerId(peer), connectionState(state) {}
    int peerId;
    ConnectionState connectionState; // the state that the peer has reported last
    bool isInDeviceSelectionScreen() const { return DEVICE_SELECTION_STATES.has(connectionState); }

    // ---- only on the host: what the client has told about itself ----
    struct HandshakeData {
        int networkVersion = 0;
        std::string version, platformId, mods;
        bool crossplay = false;
    } handshakeData;
    bool hasAsked = false;               // true once it has asked to join
    bool crossplayDialogPending = false; // true while its player is asked about crossplay
    int64_t second = 0;                  // the second in which it last reported its state
    int reports = 0;                     // number of reports in `second`; too many are refused

    // ---- only on the host: sends data to this client. Large data takes several frames, see Chunker.h ----
    void startStage(const std::string& name, const List& data = {}) const;
    void fullDataSync() const; // sends all properties
    void syncTicks(int64_t ticks) const;
    void setMapData(const Dict& layers) const;
    void setLandmarkData(const std::vector<std::string>& biomes, const Placements& chamberPlacements,
                         const Placements& cavePlacements) const;
    void setUpgradeData(const Dict& upgradeData) const;
    void setGadgets(const Dict& gadgetIds) const; // the gadgets of each team or player id
    void setTileStateData(const Bytes& states) const;
    void setChamberIds(const Dict& chamberIds) const;
    void sessionEnded() const;

    void acceptHandshake(int64_t ticks, bool crossplay) const;
    void rejectHandshake(const std::string& reason) const;
    void modsMismatch(const std::string& expected) const;
    void showCrossplaySystemPopup() const;
};
