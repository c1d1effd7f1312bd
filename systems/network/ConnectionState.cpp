/*
 * Converts sets of connection states to and from the names in scene files, and tells whether two
 * peers are in different stages. A state's number serves both as its index in the name table and
 * as its bit in a set.
 */
#include "systems/network/ConnectionState.h"
#include "engine/scene/Program.h"
#include <algorithm>

namespace {
// Must keep the order of the enum, because a name's position here becomes the bit of its state.
constexpr std::string_view NAMES[CONNECTION_STATES] = {
    "CONNECTING",
    "STAGE_TRANSITION",
    "LOADOUT_STAGE_SPAWN",
    "LOADOUT_STAGE_SYNC",
    "LEVEL_STAGE_MAP_DATA",
    "LEVEL_STAGE_SPAWN",
    "LEVEL_STAGE_SYNC",
    "HANDSHAKE",
    "DEVICE_SELECTION_CLIENT_ONLY",
    "DEVICE_SELECTION_STAGE_SPAWN",
    "DEVICE_SELECTION_STAGE_SYNC",
};
} // namespace

ConnectionStates ConnectionStates::fromNames(const std::vector<std::string>& names) {
    ConnectionStates states;
    for (auto& name : names) {
        auto found = std::ranges::find(NAMES, name);
        if (found == std::end(NAMES))
            Program::current->log.error("there is no connection state " + name);
        else
            states.bits |= uint16_t(1 << (found - std::begin(NAMES)));
    }
    return states;
}
std::vector<std::string> ConnectionStates::names() const {
    std::vector<std::string> names;
    for (int state = 0; state < CONNECTION_STATES; ++state)
        if (has(ConnectionState(state))) names.emplace_back(NAMES[state]);
    return names;
}

bool areApart(ConnectionState one, ConnectionState other) {
    if (one == other) return false; // nearly always, so the rest would only cost time
    constexpr ConnectionStates STAGES[]{{LOADOUT_STAGE_SPAWN, LOADOUT_STAGE_SYNC},
                                        {LEVEL_STAGE_MAP_DATA, LEVEL_STAGE_SPAWN, LEVEL_STAGE_SYNC},
                                        DEVICE_SELECTION_STATES};
    auto stageOf = [&](ConnectionState state) {
        return std::ranges::find_if(STAGES, [state](auto& stage) { return stage.has(state); });
    };
    auto first = stageOf(one), second = stageOf(other);
    // `end` means that a state such as HANDSHAKE belongs to no stage, so it is apart from nothing.
    // LEVEL_STAGE_SPAWN and LEVEL_STAGE_SYNC find the same entry and aren't apart either.
    return first != second && first != std::end(STAGES) && second != std::end(STAGES);
}
