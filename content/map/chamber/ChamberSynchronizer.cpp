/*
 * Sends each use of a chamber through the host: use() asks, request_chamber_hit() decides on the
 * host, and remote_chamber_hit() carries the result out on the peers and the host alike. Nothing
 * changes on the asking machine until that answer comes. The rest packs the chamber's state for a
 * peer who joins and unpacks it there.
 */
#include "content/map/chamber/ChamberSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Net.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"

REGISTER(ChamberSynchronizer, c) {
    c.remote("request_chamber_hit", &ChamberSynchronizer::request_chamber_hit, FromMember)
        .remote("remote_chamber_hit", &ChamberSynchronizer::remote_chamber_hit, FromHost);
}

void ChamberSynchronizer::onReady() { chamber()->hit.connect(this, &ChamberSynchronizer::use); }

// ---- who comes later ----

void ChamberSynchronizer::get_initial_data(int, PackedByteStream& out) {
    // set_initial_data() must read in exactly this order: state, additional state, number of
    // cells, then place and picture of each cell. The number is one byte, which has room for up to
    // 255 cells.
    auto cover = chamber()->cover();
    out.encode_u8(chamber()->currentState);
    out.encode_u8(chamber()->additionalState);
    out.encode_u8(int64_t(cover.size()));
    for (auto& [cell, source] : cover) {
        out.encode_vector(Vec2(cell));
        out.encode_s32(source);
    }
}

void ChamberSynchronizer::set_initial_data(PackedByteStream& in) {
    int state = in.decode_u8(), additional = in.decode_u8(), count = in.decode_u8();
    Chamber::Cover cover;
    for (int i = 0; i < count && in.ok(); ++i) {
        Vec2i cell(in.decode_vector());
        // Both values are read before the cell is tested, so a cell that is skipped does not shift
        // the ones after it.
        int source = in.decode_s32();
        if (std::ranges::find(chamber()->tileCoords, cell) != chamber()->tileCoords.end())
            cover.emplace_back(cell, source);
    }
    // Tested before the chamber is touched, so data that ends early or has a state above 4 changes
    // nothing.
    if (!in.ok() || state > Chamber::EMPTY)
        return Logger->warn("chamber data without sense", chamber()->name());
    chamber()->additionalState = additional;
    chamber()->restore(Chamber::State(state), cover);
}

// ---- uses ----

void ChamberSynchronizer::use(Tarrow* tarrow) {
    rpc_server(remote(this, &ChamberSynchronizer::request_chamber_hit, tarrow->playerId));
}

// Of two who use it at once, the second finds it empty and gets no answer.
void ChamberSynchronizer::request_chamber_hit(std::string playerId) {
    if (!Network->is_server() || chamber()->currentState != Chamber::OPEN) return;
    if (!Network->senderControls(playerId))
        return net().refuse("request_chamber_hit", "not the sender's player");
    network_rpc(remote(this, &ChamberSynchronizer::remote_chamber_hit, playerId), HERE_TOO);
}
void ChamberSynchronizer::remote_chamber_hit(std::string playerId) { chamber()->registerHit(playerId); }
