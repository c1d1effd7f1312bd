// Sends large calls of the host in pieces, a few each frame, with the clients taking turns: otherwise one
// large call would delay everything else. Small calls are sent at once and may overtake large ones.
#pragma once
#include "engine/net/Call.h"
#include <deque>
#include <map>

class Chunker : public Node {
    NODE(Chunker, Node)
public:
    static constexpr size_t MAX_CHUNK_SIZE = 900; // bytes; smaller calls are sent whole
    static constexpr int CHUNKS_PER_FRAME = 5;

    // Names the operation that the client runs, see Chunker.cpp. Packets contain these numbers.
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

    void send(int peerId, ChunkRequestType type, const Call& call); // its operation must fit the type
    bool isSending(int peerId, std::initializer_list<ChunkRequestType> types) const;
    void forget(int peerId); // the peer has left
    void reset();            // the session has ended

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
    std::map<int, std::deque<OutgoingRPC>> outgoing_rpcs; // calls for each peer, the oldest first
    int served_last = 0;                                  // the peer whose turn was last
    std::map<int, IncomingRPC> incoming_rpcs;
};
