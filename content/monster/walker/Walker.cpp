#include "content/monster/walker/Walker.h"
#include "content/monster/MonsterKind.h"

REGISTER(Walker, c) { MonsterKind::add<Walker>(0, "walker", {"walk", 33, 30}); }

Bytes Walker::get_spawn_data(const std::string& variant, const std::string& teamId, int pathIndex,
                             double progress, int damageSource) {
    auto out = beginSpawnData("walker", variant, teamId, pathIndex);
    if (out.is_empty()) return {};
    out.encode_float(progress);
    out.encode_u8(damageSource);
    return out.data;
}
bool Walker::set_spawn_data(PackedByteStream& in) {
    if (!readStart(in)) return false;
    readProgress(in);
    if (auto bringer = MonsterKind::of(in.decode_u8())) damageSource = bringer->breed;
    return in.ok();
}
