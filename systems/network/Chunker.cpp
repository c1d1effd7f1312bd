/*
 * Splits the arguments of large calls into numbered slices on the host and joins them again on the
 * client. `send` queues a call for its peer, `frame` sends slices from these queues, and `receive`
 * collects them by request id until all are there, then delivers the call as if it had come whole.
 */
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
// Indexed by ChunkRequestType, so the order must be that of the enum. The operation names must be
// those under which the receiving node knows its calls.
constexpr Request REQUESTS[] = {
    {"Full Data Sync", "remote_full_data_sync"},     {"Delta Data Sync", "_reliable_remote_set_data"},
    {"Start Stage", "remote_start_stage"},           {"Set Map Data", "remote_set_map_data"},
    {"Set Upgrade Data", "remote_set_upgrade_data"}, {"Set Landmark Data", "remote_set_landmark_data"},
    {"Set Gadgets", "remote_set_gadgets"},           {"Set Tile State Data", "remote_set_tile_state_data"},
};
// True if the call contains a complete state: then a newer one replaces an older one that still waits.
bool isWholeCopy(int type) { return type != Chunker::DATA_DELTA_SYNC && type != Chunker::START_STAGE; }
// Changes of single properties go to the synchronizer below `Data`, the other requests to
// `Network`.
Node* receiverOf(int type) {
    return type == Chunker::DATA_DELTA_SYNC ? Data->child("synchronizer") : Network.get();
}
} // namespace

// ---- sending ----

void Chunker::send(int peerId, ChunkRequestType type, const Call& call) {
    Bytes payload;
    for (auto& argument : call.arguments()) writeValue(payload, argument);
    // A stage may only start once the client has all properties.
    bool isBehind = type == START_STAGE && isSending(peerId, {DATA_FULL_SYNC, START_STAGE});
    // Arguments of exactly 900 bytes already go through the queue, as one slice. A start of a
    // stage that has to wait is queued too, however small it is.
    if (payload.size() < MAX_CHUNK_SIZE && !isBehind) return call.to(peerId);
    // Rounds up: 2000 bytes make 3 slices of 900, 900 and 200.
    int chunks = int((payload.size() + MAX_CHUNK_SIZE - 1) / MAX_CHUNK_SIZE);
    Program::current->log.info(formatted("Sending large data in %d chunks (total size: %d bytes) for method: "
                                         "%s, request: %s, type: %s",
                                         chunks, payload.size(), call.name(), ++requestCounter,
                                         REQUESTS[type].name));
    OutgoingRPC rpc{requestCounter, type, std::move(payload), 0, chunks};
    auto& waiting = outgoingRpcs[peerId];
    // Replaces a waiting copy in its place in the queue, but not once its first slice is sent: the
    // client would then hold a part of a call that never gets complete.
    auto outdated = std::ranges::find_if(waiting, [type](auto& other) {
        return other.requestType == type && other.currentChunkIndex == 0 && isWholeCopy(type);
    });
    if (outdated == waiting.end())
        waiting.push_back(std::move(rpc));
    else
        *outdated = std::move(rpc);
}

void Chunker::frame(double) {
    for (int left = CHUNKS_PER_FRAME; left > 0 && !outgoingRpcs.empty(); --left) {
        // Takes the next higher peer id after the last one served, or else the lowest. With peers
        // 2, 5 and 9, 9 follows 5 and then 2 comes again. This works even if the last one has
        // left.
        auto next = outgoingRpcs.upper_bound(servedLast);
        if (next == outgoingRpcs.end()) next = outgoingRpcs.begin();
        auto& [peer, waiting] = *next;
        auto& rpc = waiting.front();
        auto from = rpc.payload.begin() + long(rpc.currentChunkIndex * MAX_CHUNK_SIZE);
        auto size = std::min<long>(MAX_CHUNK_SIZE, rpc.payload.end() - from);
        remote(this, &Chunker::receive, rpc.requestId, rpc.requestType, rpc.currentChunkIndex,
               rpc.totalChunks, Bytes(from, from + size))
            .to(peer);
        servedLast = peer;
        if (++rpc.currentChunkIndex == rpc.totalChunks) waiting.pop_front();
        // Peers without calls must not stay in the map, as the loop takes the front of a queue
        // without checking that there is one.
        if (waiting.empty()) outgoingRpcs.erase(next);
    }
}

bool Chunker::isSending(int peerId, std::initializer_list<ChunkRequestType> types) const {
    auto waiting = outgoingRpcs.find(peerId);
    return waiting != outgoingRpcs.end() && std::ranges::any_of(waiting->second, [&](auto& rpc) {
               return std::ranges::find(types, rpc.requestType) != types.end();
           });
}
void Chunker::forget(int peerId) { outgoingRpcs.erase(peerId); }
// Request ids start again at 1, so slices left from an earlier session could otherwise be joined
// with those of a new call.
void Chunker::reset() {
    requestCounter = 0;
    outgoingRpcs.clear();
    incomingRpcs.clear();
}

// ---- receiving ----

void Chunker::receive(int requestId, int requestType, int chunkIndex, int totalChunks, Bytes chunk) {
    auto known = incomingRpcs.find(requestId);
    bool fits = totalChunks > 0 && totalChunks <= MOST_CHUNKS && chunkIndex >= 0 &&
                chunkIndex < totalChunks && chunk.size() <= MAX_CHUNK_SIZE;
    // The first slice to arrive, whatever its index, fixes type and count for the transfer. A
    // later one that disagrees discards everything collected under this id.
    if (known == incomingRpcs.end())
        fits = fits && incomingRpcs.size() < MOST_TRANSFERS;
    else
        fits = fits && known->second.requestType == requestType && known->second.totalChunks == totalChunks;
    if (!fits) {
        incomingRpcs.erase(requestId);
        return net().refuse("a slice of a large call", "malformed");
    }
    auto& rpc = incomingRpcs.try_emplace(requestId, requestType, totalChunks).first->second;
    rpc.receivedChunks[chunkIndex] = std::move(chunk);
    // Counts distinct indices: a repeated slice replaces the earlier one and doesn't complete the
    // call too soon. The map also sorts them, so they may arrive in any order.
    if (int(rpc.receivedChunks.size()) < totalChunks) return;

    Bytes payload;
    for (auto& [index, part] : rpc.receivedChunks) payload.insert(payload.end(), part.begin(), part.end());
    incomingRpcs.erase(requestId); // remove it first, as the call may end the session
    if (requestType < 0 || requestType >= int(std::size(REQUESTS)))
        return net().refuse("a large call", "nobody takes it");
    net().deliver(*receiverOf(requestType), REQUESTS[requestType].operation, payload);
}
