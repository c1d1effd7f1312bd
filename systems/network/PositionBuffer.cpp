#include "systems/network/PositionBuffer.h"
#include "systems/network/Network.h"
#include <algorithm>

namespace {
constexpr double MIN_BUFFER_TICKS = 2;
constexpr int64_t MOST_TICKS_LATE = 40; // a packet even later means that the sender's tick was set back
constexpr int64_t LONGEST_DELAY_MILLISECONDS = 1000;
constexpr int MOST_PACKETS_AT_ONCE = 10; // if more packets arrive at once, this machine was asleep
constexpr double JITTER_SMOOTHING_RISE = 0.3, JITTER_SMOOTHING_FALL = 0.1;
constexpr double JITTER_DELAY = 2; // extra delay, in standard deviations of the gaps between packets
constexpr double MAX_EXTRAPOLATION_TICKS = 10, EXTRAPOLATION_DECAY_TICKS = 3;
constexpr double CORRECTION_DECAY = 10;     // the correction shrinks to a third in 0.1 seconds
constexpr double CORRECTION_THRESHOLD = 50; // pixels; more than five times as far off, the object jumps

bool isFinite(Vec2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }
} // namespace

// ---- storing packets ----

void PositionBuffer::push_packet(int64_t tick, Vec2 position, Vec2 velocity, double rotation) {
    if (!isFinite(position) || !isFinite(velocity) || !std::isfinite(rotation)) return;
    bool isOld = position.distanceTo(left) < position.distanceTo(reached);
    if (isOld && Program::current->milliseconds() < doubtedUntil) return;
    doubtedUntil = 0;
    if (count > 0 && tick < packets[count - 1].tick - MOST_TICKS_LATE) reset();
    update_jitter_stats(tick);
    last_received_time = Program::current->milliseconds();

    int64_t step = int64_t(Program::current->steps);
    if (std::exchange(last_push_frame, step) == step)
        adaptive_delay_ticks = std::max(
            {adaptive_delay_ticks, double(std::min(++burst_count, MOST_PACKETS_AT_ONCE)), MIN_BUFFER_TICKS});
    else
        burst_count = 1;

    size_t place = count;
    while (place > 0 && packets[place - 1].tick > tick) --place;
    Packet packet{tick, position, velocity, rotation};
    if (place > 0 && packets[place - 1].tick == tick) {
        packets[place - 1] = packet;
        return;
    }
    auto first = packets.begin();
    if (count < MAX_BUFFER_SIZE) {
        std::move_backward(first + place, first + count, first + count + 1);
        packets[place] = packet;
        ++count;
    } else if (place > 0) { // full: drops the oldest
        std::move(first + 1, first + place, first);
        packets[place - 1] = packet;
    }
}

void PositionBuffer::update_jitter_stats(int64_t tick) {
    ++samples_received;
    int64_t before = std::exchange(last_received_tick, tick);
    if (before < 0) return;
    double deviation = double(tick) - double(before) - expected_tick_gap;
    variance_tick_gap += JITTER_SMOOTHING_RISE * (deviation * deviation - variance_tick_gap);
    double target =
        std::max(MIN_BUFFER_TICKS, expected_tick_gap) + JITTER_DELAY * std::sqrt(variance_tick_gap);
    adaptive_delay_ticks += (target - adaptive_delay_ticks) *
                            (target > adaptive_delay_ticks ? JITTER_SMOOTHING_RISE : JITTER_SMOOTHING_FALL);
}

void PositionBuffer::reset() {
    count = 0;
    variance_tick_gap = adaptive_delay_ticks = 0;
    last_received_tick = -1;
    samples_received = 0;
    correction_offset = {};
    skip_correction = true;
}

void PositionBuffer::jump(Vec2 from, Vec2 to) {
    reset();
    left = from, reached = to;
    bool isFar = from.distanceTo(to) > CORRECTION_THRESHOLD; // for short distances either place looks right
    doubtedUntil = isFar ? Program::current->milliseconds() + LONGEST_DELAY_MILLISECONDS : 0;
}

// ---- working out the place to show ----

double PositionBuffer::get_current_network_tick() const {
    double delay = samples_received < 2 ? MIN_BUFFER_TICKS : std::max(adaptive_delay_ticks, 1.0);
    return double(Network->tick_count) - delay;
}

void PositionBuffer::update_correction(double dt) {
    correction_offset *= std::exp(-CORRECTION_DECAY * dt);
    if (correction_offset.lengthSquared() < 0.01) correction_offset = {};
}

PositionBuffer::Sample PositionBuffer::sample(Vec2 current_position, double current_rotation) {
    if (count == 0) return {current_position, {}, current_rotation};
    Sample shown = at(get_current_network_tick(), current_position, current_rotation);
    if (!std::exchange(skip_correction, false)) {
        Vec2 jump = shown.position - current_position;
        double length = jump.length();
        if (length > CORRECTION_THRESHOLD) correction_offset = -jump * (1 - CORRECTION_THRESHOLD / length);
    }
    if (correction_offset.length() > 5 * CORRECTION_THRESHOLD) correction_offset = {};
    shown.position += correction_offset;
    return shown;
}

PositionBuffer::Sample PositionBuffer::at(double tick, Vec2 current_position, double current_rotation) const {
    if (auto exact = find_packet(int64_t(tick))) return {exact->position, exact->velocity, exact->rotation};
    const Packet& newest = packets[count - 1];
    if (count == 1 && double(newest.tick) > tick)
        return {current_position, newest.velocity, current_rotation};
    if (auto [a, b] = find_bounding_pair(int64_t(tick)); a) return between(*a, *b, tick);
    return beyond(newest, tick);
}

const PositionBuffer::Packet* PositionBuffer::find_packet(int64_t tick) const {
    for (size_t i = count; i-- > 0 && packets[i].tick >= tick;)
        if (packets[i].tick == tick) return &packets[i];
    return nullptr;
}
std::pair<const PositionBuffer::Packet*, const PositionBuffer::Packet*>
PositionBuffer::find_bounding_pair(int64_t tick) const {
    for (size_t i = count; i-- > 1;)
        if (packets[i - 1].tick <= tick && tick <= packets[i].tick) return {&packets[i - 1], &packets[i]};
    if (count >= 2 && tick < packets[0].tick) return {&packets[0], &packets[1]};
    return {};
}

PositionBuffer::Sample PositionBuffer::between(const Packet& a, const Packet& b, double tick) {
    double share = std::clamp((tick - double(a.tick)) / double(b.tick - a.tick), 0.0, 1.0);
    return {a.position.lerp(b.position, share), a.velocity.lerp(b.velocity, share),
            lerpAngle(a.rotation, b.rotation, share)};
}

// Guesses the place after the newest packet: moves on for a moment, ever slower. The velocity is unchanged.
PositionBuffer::Sample PositionBuffer::beyond(const Packet& newest, double tick) {
    double ahead = std::min(tick - double(newest.tick), MAX_EXTRAPOLATION_TICKS);
    double seconds = NetworkService::NETWORK_POSITION_TICK_RATE * EXTRAPOLATION_DECAY_TICKS *
                     (1 - std::exp(-ahead / EXTRAPOLATION_DECAY_TICKS));
    return {newest.position + newest.velocity * seconds, newest.velocity, newest.rotation, true};
}
