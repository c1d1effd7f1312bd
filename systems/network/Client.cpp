#include "systems/network/Client.h"
#include "engine/core/ByteForm.h"
#include "engine/io/Packing.h"
#include "systems/data/Data.h"
#include "systems/data/DataSynchronizer.h"
#include "systems/network/Chunker.h"
#include "systems/network/Network.h"

namespace {
using N = NetworkService;

// The call that runs this operation of `Network` on the client.
template <class... Wanted, class... Given> Call call(void (N::*operation)(Wanted...), Given&&... given) {
    return remote(Network.get(), operation, std::forward<Given>(given)...);
}
Call packed(void (N::*operation)(int64_t, Bytes), const Dict& content) {
    Bytes plain = toBytes(content);
    return call(operation, plain.size(), pack(plain));
}
} // namespace

void Client::start_stage(const std::string& name, const List& data) const {
    Network->chunker->send(peer_id, Chunker::START_STAGE, call(&N::remote_start_stage, name, data));
}
void Client::full_data_sync() const {
    Data->synchronizer->markInitial(peer_id);
    Network->chunker->send(peer_id, Chunker::DATA_FULL_SYNC,
                           packed(&N::remote_full_data_sync, Data->serialize()));
}
void Client::sync_ticks(int64_t ticks) const { call(&N::remote_sync_ticks, ticks).to(peer_id); }
void Client::set_map_data(const Dict& layers) const {
    Network->chunker->send(peer_id, Chunker::SET_MAP_DATA, packed(&N::remote_set_map_data, layers));
}
void Client::set_landmark_data(const std::vector<std::string>& biomes, const Placements& chamberPlacements,
                               const Placements& cavePlacements) const {
    auto plain = [](const Placements& placements) {
        Dict dict;
        for (auto& [id, cells] : placements) dict.set(id, cells);
        return dict;
    };
    Network->chunker->send(
        peer_id, Chunker::SET_LANDMARK_DATA,
        call(&N::remote_set_landmark_data, biomes, plain(chamberPlacements), plain(cavePlacements)));
}
void Client::set_upgrade_data(const Dict& upgradeData) const {
    Network->chunker->send(peer_id, Chunker::SET_UPGRADE_DATA,
                           packed(&N::remote_set_upgrade_data, upgradeData));
}
void Client::set_gadgets(const Dict& gadgetIds) const {
    Network->chunker->send(peer_id, Chunker::SET_GADGETS, call(&N::remote_set_gadgets, gadgetIds));
}
void Client::set_tile_state_data(const Bytes& states) const {
    Network->chunker->send(peer_id, Chunker::SET_TILE_STATE_DATA,
                           call(&N::remote_set_tile_state_data, states));
}
void Client::set_chamber_ids(const Dict& chamberIds) const {
    call(&N::remote_set_chamber_ids, chamberIds).to(peer_id);
}
void Client::session_ended() const { call(&N::remote_reject_due_game_end).to(peer_id); }

void Client::accept_handshake(int64_t ticks, bool crossplay) const {
    call(&N::remote_accept_handshake, ticks, crossplay).to(peer_id);
}
void Client::reject_handshake(const std::string& reason) const {
    call(&N::remote_reject_handshake, reason).to(peer_id);
}
void Client::mods_mismatch(const std::string& expected) const {
    call(&N::remote_mods_mismatch, expected).to(peer_id);
}
void Client::show_crossplay_system_popup() const { call(&N::remote_show_crossplay_system_popup).to(peer_id); }
