#include "content/monster/scarabarm/ScarabArm.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/monster/mucker/Mucker.h"
#include "content/monster/waves/Monsters.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(ScarabArm, c) { MonsterKind::addPart(22, "scarabarm", {"right", 36, 40}); }

namespace {
// BURST_FRAME: frame of the animation "grow" in which the claw bursts. If a client's copy has reached
// NEARLY_BURST_FRAME when the host reports the claw's death, the claw has burst and wasn't shot.
constexpr int BURST_FRAME = 13, NEARLY_BURST_FRAME = 8;
} // namespace

// ---- arrival ----

Bytes ScarabArm::getSpawnData(const std::string& variant, const std::string& teamId, Vec2 spawnPosition) {
    auto out = beginSpawnData("walker", variant, teamId);
    if (out.isEmpty()) return {};
    out.encodeVector(spawnPosition);
    return out.data;
}
bool ScarabArm::setSpawnData(PackedByteStream& in) {
    if (!readStart(in)) return false;
    Record r(in, true);
    Vec2 from;
    r.vector(from);
    setPosition(from);
    return r.ok();
}
void ScarabArm::init() {
    constexpr double HOVER_SECONDS = 0.2; // before its fall
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    progress = trail.seen + dice.real(150, 250);
    double speed = Data->real(techId, ".speed") * dice.real(0.85, 1.15);
    flight = Flight(Curve({{position()}, {trail.at(progress) + Vec2(0, -10)}}), speed, Easing::Linear);
    flight.time = -HOVER_SECONDS;
    animation(variant);
}
void ScarabArm::record(Record& r) { Super::record(r), flight.record(r); }

// ---- fall and birth ----

bool ScarabArm::isGrowing() const { return sprite->animation() == "grow"; }

bool ScarabArm::fly(double dt) {
    // In its picture the claw flies down to the right, 72 degrees below the horizontal.
    constexpr double PAINTED_RADIANS = 0.4 * PI;
    setPosition(flight.place());
    flight.step(dt);
    setRotation(flight.isOver() ? 0 : flight.direction().angle() - PAINTED_RADIANS);
    return flight.isOver();
}
void ScarabArm::subProcess(double dt) {
    if (isGrowing() || !fly(dt * pace())) return;
    animation("grow");
    playSound("GrowAndBurstSound");
    InputSystem->shake(80, 0.2, 8, position());
}
void ScarabArm::frameShown(int frame) {
    if (isGrowing() && frame == BURST_FRAME && !leaving) burst();
}
// Creates the mucker before the claw dies, as the wave would end if no monster were alive. The claw stays
// visible until its animation ends.
void ScarabArm::burst() {
    auto director = Network->isServer() ? Monsters::of(teamId) : nullptr;
    if (director && !director->disabled)
        director->letOut("mucker", Mucker::getSpawnData(variant, teamId, int(pathIndex), progress));
    die();
    removeFreeBlocker();
}

// ---- death ----

// Called when the host reports the claw's death. A copy that has nearly burst finishes its animation.
void ScarabArm::animateDeath() {
    if (isGrowing() && sprite->shownFrame() >= NEARLY_BURST_FRAME && alive() && !leaving)
        return removeFreeBlocker();
    setRotation(0);
    Super::animateDeath();
}
void ScarabArm::startLeaving() {
    if (isGrowing()) sprite->stop();
}
void ScarabArm::leave(double dt) {
    if (!isGrowing()) fly(dt);
}
