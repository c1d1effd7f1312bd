/*
 * Packs a jumper's position, stick, speed and motion into a packet, and takes such packets apart
 * on the other peers. An arriving packet is checked as a whole before anything is stored; then its
 * position goes to `positionBuffer` and the rest to `coming`, both under the same tick.
 * physicsStep applies an entry of `coming` once the buffer's current tick has reached it, which
 * keeps motion and position together.
 */
#include "content/tarrow/tarrow3/Tarrow3Synchronizer.h"
#include "content/shared/Carryable.h"
#include "engine/net/Net.h"

REGISTER(Tarrow3Synchronizer, c) {}

namespace {
constexpr size_t PACKET_BYTES = 26; // position, stick, speed, and two bytes for the motion
constexpr size_t PACKET_BYTES_WITH_HOOK = PACKET_BYTES + 8;
constexpr double LONGEST_STICK = 1.01, PATIENCE_SECONDS = 5;

void write(const Tarrow3::Motion& motion, PackedByteStream& out) {
    // Bits 0 to 3 hold the gait, 4 and 5 the hook, 6 the side: Hanging (9), Attached (2) and
    // facing right give 9 + 32 + 64 = 105. A gait above 15 would spill into the hook's bits.
    out.encodeU8(int(motion.gait) | int(motion.hook) << 4 | motion.facesRight << 6);
    out.encodeU8(int(motion.leap) | motion.leaps << 3);
    if (motion.hook != Tarrow3::HookState::Idle) out.encodeVector(motion.hookPlace);
}
std::optional<Tarrow3::Motion> readMotion(PackedByteStream& in) { // none if the packet is invalid
    int state = in.decodeU8(), leaps = in.decodeU8();
    Tarrow3::Motion motion{.gait = Tarrow3::Gait(state & 15),
                           .leap = Tarrow3::Leap(leaps & 7),
                           .leaps = uint8_t(leaps >> 3 & 3),
                           .facesRight = bool(state & 64),
                           .hook = Tarrow3::HookState(state >> 4 & 3)};
    if (motion.hook != Tarrow3::HookState::Idle) motion.hookPlace = in.decodeVector();
    // The bits can also hold numbers without an enumerator, such as 12 for a gait or 7 for a leap.
    bool isKnown = motion.gait <= Tarrow3::Gait::Hanging && motion.leap <= Tarrow3::Leap::OffWall &&
                   motion.hook <= Tarrow3::HookState::Attached;
    if (!isKnown || !motion.hookPlace.isFinite()) return {};
    return motion;
}
} // namespace

void Tarrow3Synchronizer::getDeltaData(int, PackedByteStream& out) {
    out.encodeVector(tarrow->globalPosition());
    out.encodeVector(tarrow->moveDirectionInput);
    out.encodeVector(tarrow->velocity());
    write(jumper()->motion, out);
}

void Tarrow3Synchronizer::setDeltaData(PackedByteStream& in) {
    bool fits = in.size() == PACKET_BYTES || in.size() == PACKET_BYTES_WITH_HOOK;
    Vec2 position = in.decodeVector(), stick = in.decodeVector(), speed = in.decodeVector();
    auto motion = readMotion(in);
    if (!fits || !in.ok() || !motion || !position.isFinite() || !speed.isFinite() || !stick.isFinite() ||
        stick.length() > LONGEST_STICK)
        return net().refuse("set_delta_data", "no motion of a jumper");
    Told told{serverTick, stick, speed, *motion};
    positionBuffer.pushPacket(told.tick, position, told.velocity);
    coming.push_back(told);
}

void Tarrow3Synchronizer::getInitialData(int peerId, PackedByteStream& out) {
    auto& loads = tarrow->carriedCarryables;
    out.encodeU8(int64_t(loads.size()));
    for (auto& load : loads) out.encodeU16(load ? load->UID : 0);
    getDeltaData(peerId, out);
}

void Tarrow3Synchronizer::setInitialData(PackedByteStream& in) {
    row.clear();
    for (int count = in.decodeU8(); count > 0 && in.ok(); --count) row.push_back(in.decodeU16());
    patience = PATIENCE_SECONDS;
    // setDeltaData compares the stream's size with that of a packet, so the list of loads has to
    // be cut off first.
    auto motion = PackedByteStream::fromBytes(in.remaining());
    setDeltaData(motion);
}

void Tarrow3Synchronizer::physicsStep(double dt) {
    Super::physicsStep(dt);
    // Tries again in each step until the loads could be arranged or the time is up.
    if (patience > 0) patience = jumper()->arrangeLoad(row) ? 0 : patience - dt;
    if (tarrow->isPlayedHere()) return coming.clear();
    // Several entries can be due in one step; then the last one stays.
    while (!coming.empty() && double(coming.front().tick) <= positionBuffer.getCurrentNetworkTick()) {
        tarrow->moveDirectionInput = coming.front().input;
        tarrow->setVelocity(coming.front().velocity);
        jumper()->motion = coming.front().motion;
        coming.pop_front();
        if (!std::exchange(hasBegun, true)) jumper()->looks.showFirst();
    }
}
