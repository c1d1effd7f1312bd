// Carries the host's large calls to a client: cut in slices, a few of them a frame for all clients together
// and each of them in turn, so that nobody has to wait. Small ones go at once and may overtake those.
#pragma once
#include "engine/net/Call.h"
#include <deque>
#include <map>

class Chunker : public Node {
    NODE(Chunker, Node)
public:
    static constexpr size_t MAX_CHUNK_SIZE = 900; // bytes; a call with less is no large one
    static constexpr int CHUNKS_PER_FRAME = 5;

    // Says which operation the other side runs, see Chunker.cpp; the numbers travel.
    enum ChunkRequestType : int {
        DATA_FULL_SYNC,
        DATA_DELTA_SYNC,
        START_STAGE,
        SET_MAP_DATA,
        SET_UPGRADE_DATA,
        SET_LANDMARK_DATA,
        SET_GADGETS,
        SET_TILE_STATE_DATA,
    };

    void send(int peerId, ChunkRequestType type, const Call& call); // the call that belongs to the type
    bool isSending(int peerId, std::initializer_list<ChunkRequestType> types) const;
    void forget(int peerId); // it has left
    void reset();            // the session is over

    void frame(double dt) override;

private:
    struct OutgoingRPC {
        int request_id;
        ChunkRequestType request_type;
        Bytes payload;
        int current_chunk_index = 0, total_chunks;
    };
    struct IncomingRPC {
        int request_type, total_chunks;
        std::map<int, Bytes> received_chunks{};
    };
    void receive(int request_id, int request_type, int chunk_index, int total_chunks, Bytes chunk);

    int request_counter = 0;
    std::map<int, std::deque<OutgoingRPC>> outgoing_rpcs; // by peer, the oldest first
    int served_last = 0;                                  // peer
    std::map<int, IncomingRPC> incoming_rpcs;
};
