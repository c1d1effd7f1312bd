/*
 * Registers the walker's kind and writes and reads its spawn packet, in which both methods have to
 * keep the same order: start data, progress, source number.
 */
#include "content/monster/walker/Walker.h"
#include "content/monster/MonsterKind.h"

REGISTER(Walker, c) { MonsterKind::add<Walker>(0, "walker", {"walk", 33, 30}); }

Bytes Walker::getSpawnData(const std::string& variant, const std::string& teamId, int pathIndex,
                           double progress, int damageSource) {
    auto out = beginSpawnData("walker", variant, teamId, pathIndex);
    if (out.isEmpty()) return {};
    out.encodeFloat(progress);
    out.encodeU8(damageSource);
    return out.data;
}
bool Walker::setSpawnData(PackedByteStream& in) {
    if (!readStart(in)) return false;
    readProgress(in);
    // A number without a kind leaves the damage source as it was.
    if (auto bringer = MonsterKind::of(in.decodeU8())) damageSource = bringer->breed;
    return in.ok();
}
