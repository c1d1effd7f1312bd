#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/ByteForm.h"
#include "engine/net/Net.h"

REGISTER(TarrowSynchronizer, c) {}

namespace {
// Delays in ticks between the newest position and the shown one. A new Tarrow starts with a long delay, so
// that it doesn't stutter while the first packets arrive.
constexpr double FIRST_GAP_TICKS = 20, USUAL_GAP_TICKS = 2;
constexpr double SETTLING_SECONDS = 5; // until the delay has fallen to the usual one
} // namespace

void TarrowSynchronizer::onBuilt() {
    tarrow = ancestor<Tarrow>();
    position_buffer.expected_tick_gap = FIRST_GAP_TICKS;
}

void TarrowSynchronizer::get_delta_data(int, PackedByteStream& out) {
    out.encode_var(List{tarrow->globalPosition(), tarrow->moveDirectionInput, tarrow->velocity()});
}

void TarrowSynchronizer::set_delta_data(PackedByteStream& in) {
    Value told = in.decode_var();
    List motion = told.list();
    if (motion.size() != 3 || in.is_not_finished() || !fits<std::vector<Vec2>>(told) || !isFinite(told))
        return net().refuse("set_delta_data", "no motion of a Tarrow");
    position_buffer.push_packet(server_tick, motion[0].vec2(), motion[2].vec2());
    tarrow->moveDirectionInput = motion[1].vec2().limitLength();
}

void TarrowSynchronizer::jumpedFrom(Vec2 place) { position_buffer.jump(place, tarrow->globalPosition()); }

void TarrowSynchronizer::physicsStep(double dt) {
    age = std::min(age + dt, SETTLING_SECONDS);
    position_buffer.expected_tick_gap = lerp(FIRST_GAP_TICKS, USUAL_GAP_TICKS, age / SETTLING_SECONDS);
    if (tarrow->isPlayedHere()) return;
    position_buffer.update_correction(dt);
    tarrow->setGlobalPosition(position_buffer.sample(tarrow->globalPosition()).position);
}
