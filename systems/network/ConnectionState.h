// The phase of a stage in which a peer is. Each peer reports it to all others. It decides which calls and
// synchronisers reach the peer, and what the host sends it next.
#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <vector>

// Packets contain these numbers. Peers don't pass through them in this order.
enum ConnectionState : int {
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
constexpr int CONNECTION_STATES = 11;

// A set of states: {LOADOUT_STAGE_SYNC, LEVEL_STAGE_SYNC}. Scene files contain their names.
class ConnectionStates {
public:
    constexpr ConnectionStates() = default;
    constexpr ConnectionStates(ConnectionState one) : bits(uint16_t(1 << one)) {}
    constexpr ConnectionStates(std::initializer_list<ConnectionState> all) {
        for (auto state : all) bits |= uint16_t(1 << state);
    }
    constexpr bool has(ConnectionState state) const { return bits >> state & 1; }
    constexpr bool empty() const { return bits == 0; }

    static ConnectionStates fromNames(const std::vector<std::string>& names); // an unknown name logs an error
    std::vector<std::string> names() const;

private:
    uint16_t bits = 0;
};

constexpr ConnectionStates DEVICE_SELECTION_STATES{DEVICE_SELECTION_CLIENT_ONLY, DEVICE_SELECTION_STAGE_SPAWN,
                                                   DEVICE_SELECTION_STAGE_SYNC};
// In these states a peer takes part in the running stage.
constexpr ConnectionStates SYNC_STATES{LOADOUT_STAGE_SYNC, LEVEL_STAGE_SYNC, DEVICE_SELECTION_STAGE_SYNC};

// True if both peers are in a stage, but not in the same one: one has gone on, and the other has yet to follow.
bool areApart(ConnectionState one, ConnectionState other);
