#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/ByteForm.h"
#include "engine/net/Net.h"

REGISTER(TarrowSynchronizer, c) {}

namespace {
// How many ticks the shown position is behind the newest one. A new Tarrow starts with a long delay, so that
// it doesn't stutter while the first packets arrive.
constexpr double FIRST_GAP_TICKS = 20, USUAL_GAP_TICKS = 2;
constexpr double SETTLING_SECONDS = 5; // until a new Tarrow is shown with the usual delay
} // namespace

void TarrowSynchronizer::onBuilt() {
    tarrow = ancestor<Tarrow>();
    positionBuffer.expectedTickGap = FIRST_GAP_TICKS;
}

void TarrowSynchronizer::getDeltaData(int, PackedByteStream& out) {
    out.encodeVar(List{tarrow->globalPosition(), tarrow->moveDirectionInput, tarrow->velocity()});
}

void TarrowSynchronizer::setDeltaData(PackedByteStream& in) {
    Value told = in.decodeVar();
    List motion = told.list();
    if (motion.size() != 3 || in.isNotFinished() || !fits<std::vector<Vec2>>(told) || !isFinite(told))
        return net().refuse("set_delta_data", "no motion of a Tarrow");
    positionBuffer.pushPacket(serverTick, motion[0].vec2(), motion[2].vec2());
    tarrow->moveDirectionInput = motion[1].vec2().limitLength();
}

void TarrowSynchronizer::jumpedFrom(Vec2 place) { positionBuffer.jump(place, tarrow->globalPosition()); }

void TarrowSynchronizer::physicsStep(double dt) {
    age = std::min(age + dt, SETTLING_SECONDS);
    positionBuffer.expectedTickGap = lerp(FIRST_GAP_TICKS, USUAL_GAP_TICKS, age / SETTLING_SECONDS);
    if (tarrow->isPlayedHere()) return;
    positionBuffer.updateCorrection(dt);
    tarrow->setGlobalPosition(positionBuffer.sample(tarrow->globalPosition()).position);
}
