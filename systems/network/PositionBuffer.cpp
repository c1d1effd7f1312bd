/*
 * Turns packets that come at uneven times into a steady path. pushPacket() keeps them sorted by
 * tick and adjusts a delay to the measured unevenness. sample() looks that many ticks back and
 * takes a stored packet, a mix of two neighbours or a guess past the newest one. If the result is
 * far from the place shown now, a correction offset spreads the move over several calls. This
 * offset fades through updateCorrection(), so both must run each step.
 */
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
constexpr double CORRECTION_DECAY = 10; // the correction shrinks to a third in 0.1 seconds
// Pixels that an object may jump. It glides the rest of its way, unless that is more than five times as long.
constexpr double CORRECTION_THRESHOLD = 50;

bool isFinite(Vec2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }
} // namespace

// ---- storing packets ----

void PositionBuffer::pushPacket(int64_t tick, Vec2 position, Vec2 velocity, double rotation) {
    if (!isFinite(position) || !isFinite(velocity) || !std::isfinite(rotation)) return;
    // Nearer to the start of the last jump than to its end means old: after a jump from x = 0 to x
    // = 400, a packet at 150 is ignored and one at 250 is taken. Before any jump both points are
    // equal, so nothing is old.
    bool isOld = position.distanceTo(left) < position.distanceTo(reached);
    if (isOld && Program::current->milliseconds() < doubtedUntil) return;
    doubtedUntil = 0;
    if (count > 0 && tick < packets[count - 1].tick - MOST_TICKS_LATE) reset();
    updateJitterStats(tick);
    lastReceivedTime = Program::current->milliseconds();

    int64_t step = int64_t(Program::current->steps);
    // Counts the packets that arrive within one step. The third one raises the delay to at least 3
    // ticks, so that a burst leaves enough packets to play back.
    if (std::exchange(lastPushFrame, step) == step)
        adaptiveDelayTicks = std::max(
            {adaptiveDelayTicks, double(std::min(++burstCount, MOST_PACKETS_AT_ONCE)), MIN_BUFFER_TICKS});
    else
        burstCount = 1;

    size_t place = count;
    while (place > 0 && packets[place - 1].tick > tick) --place;
    Packet packet{tick, position, velocity, rotation};
    // Replacing a packet of the same tick keeps all stored ticks distinct, so between() never
    // divides by zero.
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
        // The packets before `place` move down by one, over the oldest. A newcomer older than all
        // others has place 0 and is dropped itself.
        std::move(first + 1, first + place, first);
        packets[place - 1] = packet;
    }
}

void PositionBuffer::updateJitterStats(int64_t tick) {
    ++samplesReceived;
    int64_t before = std::exchange(lastReceivedTick, tick);
    if (before < 0) return;
    double deviation = double(tick) - double(before) - expectedTickGap;
    varianceTickGap += JITTER_SMOOTHING_RISE * (deviation * deviation - varianceTickGap);
    // Example with an expected gap of 2 and no variance so far: a gap of 6 deviates by 4, the
    // variance becomes 0.3 * 16 = 4.8 and the target 2 + 2 * 2.19 = 6.4. A delay of 2 then rises
    // by 0.3 of the difference, to 3.3.
    double target = std::max(MIN_BUFFER_TICKS, expectedTickGap) + JITTER_DELAY * std::sqrt(varianceTickGap);
    adaptiveDelayTicks += (target - adaptiveDelayTicks) *
                          (target > adaptiveDelayTicks ? JITTER_SMOOTHING_RISE : JITTER_SMOOTHING_FALL);
}

void PositionBuffer::reset() {
    count = 0;
    varianceTickGap = adaptiveDelayTicks = 0;
    lastReceivedTick = -1;
    samplesReceived = 0;
    correctionOffset = {};
    skipCorrection = true;
}

void PositionBuffer::jump(Vec2 from, Vec2 to) {
    reset();
    left = from, reached = to;
    bool isFar = from.distanceTo(to) > CORRECTION_THRESHOLD; // after a short jump, older packets do no harm
    doubtedUntil = isFar ? Program::current->milliseconds() + LONGEST_DELAY_MILLISECONDS : 0;
}

// ---- working out the place to show ----

double PositionBuffer::getCurrentNetworkTick() const {
    double delay = samplesReceived < 2 ? MIN_BUFFER_TICKS : std::max(adaptiveDelayTicks, 1.0);
    return double(Network->tickCount) - delay;
}

void PositionBuffer::updateCorrection(double dt) {
    correctionOffset *= std::exp(-CORRECTION_DECAY * dt);
    if (correctionOffset.lengthSquared() < 0.01) correctionOffset = {};
}

PositionBuffer::Sample PositionBuffer::sample(Vec2 currentPosition, double currentRotation) {
    if (count == 0) return {currentPosition, {}, currentRotation};
    Sample shown = at(getCurrentNetworkTick(), currentPosition, currentRotation);
    if (!std::exchange(skipCorrection, false)) {
        Vec2 jump = shown.position - currentPosition;
        double length = jump.length();
        // A target 200 pixels away gets an offset of 150 back, so the object moves 50 pixels now.
        // The next call measures again from there.
        if (length > CORRECTION_THRESHOLD) correctionOffset = -jump * (1 - CORRECTION_THRESHOLD / length);
    }
    // A new offset is the distance less 50, so a move of more than 300 pixels is shown at once.
    if (correctionOffset.length() > 5 * CORRECTION_THRESHOLD) correctionOffset = {};
    shown.position += correctionOffset;
    return shown;
}

PositionBuffer::Sample PositionBuffer::at(double tick, Vec2 currentPosition, double currentRotation) const {
    if (auto exact = findPacket(int64_t(tick))) return {exact->position, exact->velocity, exact->rotation};
    const Packet& newest = packets[count - 1];
    if (count == 1 && double(newest.tick) > tick) return {currentPosition, newest.velocity, currentRotation};
    if (auto [a, b] = findBoundingPair(int64_t(tick)); a) return between(*a, *b, tick);
    return beyond(newest, tick);
}

const PositionBuffer::Packet* PositionBuffer::findPacket(int64_t tick) const {
    for (size_t i = count; i-- > 0 && packets[i].tick >= tick;)
        if (packets[i].tick == tick) return &packets[i];
    return nullptr;
}
std::pair<const PositionBuffer::Packet*, const PositionBuffer::Packet*>
PositionBuffer::findBoundingPair(int64_t tick) const {
    for (size_t i = count; i-- > 1;)
        if (packets[i - 1].tick <= tick && tick <= packets[i].tick) return {&packets[i - 1], &packets[i]};
    // The tick is older than the whole buffer: between() then clamps the share to 0, which gives
    // the oldest packet.
    if (count >= 2 && tick < packets[0].tick) return {&packets[0], &packets[1]};
    return {};
}

PositionBuffer::Sample PositionBuffer::between(const Packet& a, const Packet& b, double tick) {
    double share = std::clamp((tick - double(a.tick)) / double(b.tick - a.tick), 0.0, 1.0);
    return {a.position.lerp(b.position, share), a.velocity.lerp(b.velocity, share),
            lerpAngle(a.rotation, b.rotation, share)};
}

// Guesses where the object is now if no newer packet has arrived: it moves on for a moment, ever slower. The
// velocity in the result is that of the packet.
PositionBuffer::Sample PositionBuffer::beyond(const Packet& newest, double tick) {
    double ahead = std::min(tick - double(newest.tick), MAX_EXTRAPOLATION_TICKS);
    // Sums up a speed that decays with each tick: 3 ticks ahead count as 3 * (1 - 0.37) = 1.9
    // ticks of full speed, and 10, the most, as 2.9.
    double seconds = NetworkService::NETWORK_POSITION_TICK_RATE * EXTRAPOLATION_DECAY_TICKS *
                     (1 - std::exp(-ahead / EXTRAPOLATION_DECAY_TICKS));
    return {newest.position + newest.velocity * seconds, newest.velocity, newest.rotation, true};
}
