#include "content/tarrow/tarrow3/Tarrow3Synchronizer.h"
#include "engine/net/Net.h"

REGISTER(Tarrow3Synchronizer, c) {}

namespace {
constexpr size_t LENGTH = 25; // bytes: place, stick, speed, and one for the motion
constexpr double LONGEST_STICK = 1.01;

int pack(const Tarrow3::Motion& motion) {
    return int(motion.gait) | int(motion.leap) << 3 | motion.leaps << 6;
}
Tarrow3::Motion unpack(int byte) {
    return {Tarrow3::Gait(byte & 7), Tarrow3::Leap(byte >> 3 & 7), uint8_t(byte >> 6)};
}
} // namespace

void Tarrow3Synchronizer::get_delta_data(int, PackedByteStream& out) {
    out.encode_vector(tarrow->globalPosition());
    out.encode_vector(tarrow->moveDirectionInput);
    out.encode_vector(tarrow->velocity());
    out.encode_u8(pack(climber()->motion));
}

void Tarrow3Synchronizer::set_delta_data(PackedByteStream& in) {
    bool fits = in.size() == LENGTH;
    Vec2 position = in.decode_vector();
    Told told{server_tick, in.decode_vector(), in.decode_vector(), unpack(in.decode_u8())};
    if (!fits || !position.isFinite() || !told.velocity.isFinite() || !told.input.isFinite() ||
        told.input.length() > LONGEST_STICK || told.motion.leap > Tarrow3::Leap::OffWall)
        return net().refuse("set_delta_data", "no motion of a climber");
    position_buffer.push_packet(told.tick, position, told.velocity);
    coming.push_back(told);
}

void Tarrow3Synchronizer::physicsStep(double dt) {
    Super::physicsStep(dt);
    if (tarrow->isPlayedHere()) return coming.clear();
    while (!coming.empty() && double(coming.front().tick) <= position_buffer.get_current_network_tick()) {
        tarrow->moveDirectionInput = coming.front().input;
        tarrow->setVelocity(coming.front().velocity);
        climber()->motion = coming.front().motion;
        coming.pop_front();
        if (!std::exchange(hasBegun, true)) climber()->showFirst();
    }
}
