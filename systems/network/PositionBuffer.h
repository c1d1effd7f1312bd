// Shows something that another peer moves as if it moved here: packets that come late, in bursts or not at
// all become a smooth way, a few ticks behind the sender.
//
//   buffer.push_packet(server_tick, position, velocity);      // in the synchroniser, as packets arrive
//
//   buffer.update_correction(dt);                             // in each step of a peer without authority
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
        Vec2 position, velocity; // px, px/s
        double rotation = 0;
    };
    struct Sample {
        Vec2 position, velocity;
        double rotation = 0;
        bool extrapolating = false; // beyond the newest packet
    };

    double expected_tick_gap = 2;    // between two packets, as the sender means to leave it
    int64_t last_received_time = -1; // milliseconds

    void push_packet(int64_t tick, Vec2 position, Vec2 velocity, double rotation = 0);
    void update_correction(double dt);
    Sample sample(Vec2 current_position, double current_rotation = 0); // given where it is shown now
    void reset(); // forgets the packets: the next sample is shown where it is
    // It is put elsewhere, on all peers: word that it is still there comes too late.
    void jump(Vec2 from, Vec2 to);

    // ---- how it stands, for tests and developers ----
    static constexpr size_t MAX_BUFFER_SIZE = 20;
    std::span<const Packet> buffer() const { return {packets.data(), count}; } // by tick
    double get_current_network_tick() const;                                   // the moment that is shown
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
    Vec2 left, reached;       // by its last jump
    int64_t doubtedUntil = 0; // milliseconds
};
