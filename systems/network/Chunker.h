// Sends large calls of the host in pieces, a few each frame, with the clients taking turns: otherwise one
// large call would delay everything else. Small calls are sent at once and may overtake large ones;
// only the start of a stage waits until the client has all properties.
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
        int requestId;
        ChunkRequestType requestType;
        Bytes payload;
        int currentChunkIndex = 0, totalChunks;
    };
    struct IncomingRPC {
        int requestType, totalChunks;
        std::map<int, Bytes> receivedChunks{};
    };
    void receive(int requestId, int requestType, int chunkIndex, int totalChunks, Bytes chunk);

    int requestCounter = 0;
    std::map<int, std::deque<OutgoingRPC>> outgoingRpcs; // calls for each peer, the oldest first
    int servedLast = 0;                                  // the peer whose turn was last
    std::map<int, IncomingRPC> incomingRpcs;
};
