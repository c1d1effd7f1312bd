// Makes the movement of an object that another peer controls smooth, although packets arrive late, in bursts
// or never. For this it is shown a few ticks late.
//
//   buffer.push_packet(server_tick, position, velocity);      // in the synchroniser, for each packet
//
//   buffer.update_correction(dt);                             // each step, on peers without authority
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

    double expected_tick_gap = 2;    // ticks between two packets, if none is lost
    int64_t last_received_time = -1; // milliseconds

    void push_packet(int64_t tick, Vec2 position, Vec2 velocity, double rotation = 0);
    void update_correction(double dt);
    Sample sample(Vec2 current_position, double current_rotation = 0); // pass the place where it is shown now
    void reset(); // drops all packets: it then jumps to the next one
    // Call it when the object jumps on all peers: late packets with the old place are then ignored.
    void jump(Vec2 from, Vec2 to);

    // ---- its inner state, for tests and debugging ----
    static constexpr size_t MAX_BUFFER_SIZE = 20;
    std::span<const Packet> buffer() const { return {packets.data(), count}; } // sorted by tick
    double get_current_network_tick() const;                                   // the tick that is shown now
    const Packet* find_packet(int64_t tick) const;
    std::pair<const Packet*, const Packet*> find_bounding_pair(int64_t tick) const;
    double adaptive_delay_ticks = 0, variance_tick_gap = 0;
    Vec2 correction_offset;

private:
    void update_jitter_stats(int64_t tick);
    Sample at(double tick, Vec2 current_position, double current_rotation) const;
    static Sample between(const Packet& a, const Packet& b, double tick);
    static Sample beyond(const Packet& newest, double tick);

    std::array<Packet, MAX_BUFFER_SIZE> packets;
    size_t count = 0;
    int64_t last_received_tick = -1, last_push_frame = -1;
    int samples_received = 0, burst_count = 0;
    bool skip_correction = true;
    Vec2 left, reached;       // start and end of its last jump
    int64_t doubtedUntil = 0; // milliseconds; until then packets from before the last jump are ignored
};
