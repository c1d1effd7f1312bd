#include "systems/network/Chunker.h"
#include "engine/core/ByteForm.h"
#include "engine/core/Text.h"
#include "engine/net/Net.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(Chunker, c) { c.remote("receive", &Chunker::receive, FromHost); }

namespace {
// Limits for what a host can make a client store: 7 MB in each call.
constexpr int MOST_CHUNKS = 8192;
constexpr size_t MOST_TRANSFERS = 16;

struct Request {
    std::string_view name, operation;
};
constexpr Request REQUESTS[] = {
    {"Full Data Sync", "remote_full_data_sync"},     {"Delta Data Sync", "_reliable_remote_set_data"},
    {"Start Stage", "remote_start_stage"},           {"Set Map Data", "remote_set_map_data"},
    {"Set Upgrade Data", "remote_set_upgrade_data"}, {"Set Landmark Data", "remote_set_landmark_data"},
    {"Set Gadgets", "remote_set_gadgets"},           {"Set Tile State Data", "remote_set_tile_state_data"},
};
// True if the call contains a complete state: then a newer one replaces an older one that still waits.
bool isWholeCopy(int type) { return type != Chunker::DATA_DELTA_SYNC && type != Chunker::START_STAGE; }
Node* receiverOf(int type) {
    return type == Chunker::DATA_DELTA_SYNC ? Data->child("synchronizer") : Network.get();
}
} // namespace

// ---- sending ----

void Chunker::send(int peerId, ChunkRequestType type, const Call& call) {
    Bytes payload;
    for (auto& argument : call.arguments()) writeValue(payload, argument);
    // Stages need the properties first.
    bool isBehind = type == START_STAGE && isSending(peerId, {DATA_FULL_SYNC});
    if (payload.size() < MAX_CHUNK_SIZE && !isBehind) return call.to(peerId);
    int chunks = int((payload.size() + MAX_CHUNK_SIZE - 1) / MAX_CHUNK_SIZE);
    Program::current->log.info(formatted("Sending large data in %d chunks (total size: %d bytes) for method: "
                                         "%s, request: %s, type: %s",
                                         chunks, payload.size(), call.name(), ++request_counter,
                                         REQUESTS[type].name));
    OutgoingRPC rpc{request_counter, type, std::move(payload), 0, chunks};
    auto& waiting = outgoing_rpcs[peerId];
    auto outdated = std::ranges::find_if(waiting, [type](auto& other) {
        return other.request_type == type && other.current_chunk_index == 0 && isWholeCopy(type);
    });
    if (outdated == waiting.end())
        waiting.push_back(std::move(rpc));
    else
        *outdated = std::move(rpc);
}

void Chunker::frame(double) {
    for (int left = CHUNKS_PER_FRAME; left > 0 && !outgoing_rpcs.empty(); --left) {
        auto next = outgoing_rpcs.upper_bound(served_last);
        if (next == outgoing_rpcs.end()) next = outgoing_rpcs.begin();
        auto& [peer, waiting] = *next;
        auto& rpc = waiting.front();
        auto from = rpc.payload.begin() + long(rpc.current_chunk_index * MAX_CHUNK_SIZE);
        auto size = std::min<long>(MAX_CHUNK_SIZE, rpc.payload.end() - from);
        remote(this, &Chunker::receive, rpc.request_id, rpc.request_type, rpc.current_chunk_index,
               rpc.total_chunks, Bytes(from, from + size))
            .to(peer);
        served_last = peer;
        if (++rpc.current_chunk_index == rpc.total_chunks) waiting.pop_front();
        if (waiting.empty()) outgoing_rpcs.erase(next);
    }
}

bool Chunker::isSending(int peerId, std::initializer_list<ChunkRequestType> types) const {
    auto waiting = outgoing_rpcs.find(peerId);
    return waiting != outgoing_rpcs.end() && std::ranges::any_of(waiting->second, [&](auto& rpc) {
               return std::ranges::find(types, rpc.request_type) != types.end();
           });
}
void Chunker::forget(int peerId) { outgoing_rpcs.erase(peerId); }
void Chunker::reset() {
    request_counter = 0;
    outgoing_rpcs.clear();
    incoming_rpcs.clear();
}

// ---- receiving ----

void Chunker::receive(int request_id, int request_type, int chunk_index, int total_chunks, Bytes chunk) {
    auto known = incoming_rpcs.find(request_id);
    bool fits = total_chunks > 0 && total_chunks <= MOST_CHUNKS && chunk_index >= 0 &&
                chunk_index < total_chunks && chunk.size() <= MAX_CHUNK_SIZE;
    if (known == incoming_rpcs.end())
        fits = fits && incoming_rpcs.size() < MOST_TRANSFERS;
    else
        fits =
            fits && known->second.request_type == request_type && known->second.total_chunks == total_chunks;
    if (!fits) {
        incoming_rpcs.erase(request_id);
        return net().refuse("a slice of a large call", "malformed");
    }
    auto& rpc = incoming_rpcs.try_emplace(request_id, request_type, total_chunks).first->second;
    rpc.received_chunks[chunk_index] = std::move(chunk);
    if (int(rpc.received_chunks.size()) < total_chunks) return;

    Bytes payload;
    for (auto& [index, part] : rpc.received_chunks) payload.insert(payload.end(), part.begin(), part.end());
    incoming_rpcs.erase(request_id); // remove it first, as the call may end the session
    if (request_type < 0 || request_type >= int(std::size(REQUESTS)))
        return net().refuse("a large call", "nobody takes it");
    net().deliver(*receiverOf(request_type), REQUESTS[request_type].operation, payload);
}
