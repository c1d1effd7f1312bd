// Makes the movement of an object that another peer controls smooth, although packets arrive late, in bursts
// or never. For this the object is shown a few ticks late.
//
//   buffer.pushPacket(serverTick, position, velocity);        // in the synchroniser, for each packet
//
//   buffer.updateCorrection(dt);                              // each step, on peers without authority
//   setPosition(buffer.sample(position()).position);
#pragma once
#include "engine/math/Vec2.h"
#include <array>
#include <cstdint>
#include <span>
#include <utility>

class PositionBuffer {
public:
    struct Packet {
        int64_t tick = 0;
        Vec2 position, velocity; // pixels, pixels a second
        double rotation = 0;
    };
    struct Sample {
        Vec2 position, velocity;
        double rotation = 0;
        bool extrapolating = false; // true: guessed, as newer packets are missing
    };

    double expectedTickGap = 2;    // ticks between two packets, if none is lost
    int64_t lastReceivedTime = -1; // when the last packet came, in milliseconds; -1: never

    void pushPacket(int64_t tick, Vec2 position, Vec2 velocity, double rotation = 0);
    void updateCorrection(double dt);
    Sample sample(Vec2 currentPosition, double currentRotation = 0); // pass the place where it is shown now
    void reset(); // drops all packets: the object then jumps to the place in the next one
    // Call it when the object jumps on all peers: late packets with the old place are then ignored.
    void jump(Vec2 from, Vec2 to);

    // ---- its inner state, for tests and debugging ----
    static constexpr size_t MAX_BUFFER_SIZE = 20;
    std::span<const Packet> buffer() const { return {packets.data(), count}; } // sorted by tick
    double getCurrentNetworkTick() const;                                      // the tick that is shown now
    const Packet* findPacket(int64_t tick) const;
    std::pair<const Packet*, const Packet*> findBoundingPair(int64_t tick) const;
    double adaptiveDelayTicks = 0, varianceTickGap = 0;
    Vec2 correctionOffset;

private:
    void updateJitterStats(int64_t tick);
    Sample at(double tick, Vec2 currentPosition, double currentRotation) const;
    static Sample between(const Packet& a, const Packet& b, double tick);
    static Sample beyond(const Packet& newest, double tick);

    std::array<Packet, MAX_BUFFER_SIZE> packets;
    size_t count = 0;
    int64_t lastReceivedTick = -1, lastPushFrame = -1;
    int samplesReceived = 0, burstCount = 0;
    bool skipCorrection = true;
    Vec2 left, reached; // start and end of its last jump
    // After a jump, packets from before it are ignored until this time in milliseconds, or until the first
    // newer packet.
    int64_t doubtedUntil = 0;
};
