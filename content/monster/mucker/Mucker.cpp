/*
 * Writes and reads the mucker's spawn packet, and picks the animations that take it from standing
 * up to punching, or to its death.
 */
#include "content/monster/mucker/Mucker.h"
#include "content/monster/MonsterKind.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(Mucker, c) { MonsterKind::add<Mucker>(3, "mucker", {"walk", 35, 32}); }

Bytes Mucker::getSpawnData(const std::string& variant, const std::string& teamId, int pathIndex,
                           double progress) {
    auto out = beginSpawnData("mucker", variant, teamId, pathIndex);
    if (out.isEmpty()) return {};
    // setSpawnData() must read in this order: the common start, then the progress.
    out.encodeFloat(progress);
    return out.data;
}
bool Mucker::setSpawnData(PackedByteStream& in) {
    if (!readStart(in)) return false;
    readProgress(in);
    return in.ok();
}

void Mucker::animationEnded() {
    if (sprite->animation() == "start_attack") animation("attack");
}
void Mucker::animateDeath() {
    animation(walking ? "die_walk" : "die");
    playSound("DieSound");
}
