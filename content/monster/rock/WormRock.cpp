/*
 * Moves a projectile along one leap from its spawn point to its target and damages the Kolv when
 * the leap is over. The spawn data carries both ends of the leap, init adds the peak between them,
 * and subProcess follows the arc. A hit, an absorbed shot and a death reported by the host all
 * finish in end, which stops the flight and switches picture and sound.
 */
#include "content/monster/rock/WormRock.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(WormRock, c) { MonsterKind::addPart(23, "rock"); }

Bytes WormRock::getSpawnData(bool flipH, Vec2 spawnPosition, Vec2 targetPosition,
                             const std::string& damageSource) {
    PackedByteStream out;
    out.encodeBool(flipH), out.encodeVector(spawnPosition), out.encodeVector(targetPosition);
    out.encodeVar(damageSource);
    return out.data;
}
bool WormRock::setSpawnData(PackedByteStream& in) {
    Record r(in, true);
    bool flip = false;
    // Reads in the order in which getSpawnData writes. The position and the flip are set only
    // after a complete read.
    r.flag(flip), r.vector(leap.from), r.vector(leap.to), r.text(damageSource);
    if (!r.ok()) return false;
    setPosition(leap.from), setFlip(flip);
    return true;
}
void WormRock::init() {
    damage = harm();
    flying = !dead;
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    // Smaller y is higher. With ends at 100 and 140 the mean is 120, so the peak lies between 40
    // and 80.
    leap.peak = (leap.from.y + leap.to.y) / 2 - dice.real(40, 80);
    animation("flying");
}
void WormRock::record(Record& r) { Super::record(r), leap.record(r); }

void WormRock::subProcess(double dt) {
    // Placing comes before the check, so the hit shakes and damages from the landing point.
    setPosition(leap.place());
    if (leap.isOver()) return hitKolv();
    leap.step(dt * sprite->speed());
}
void WormRock::hitKolv() {
    if (!dead) die();
    end("hit", "DieSoundImpact");
    InputSystem->shake(60, 0.4, 8, position());
    if (Kolv* kolv = Level->getKolv(teamId)) kolv->requestMeleeDamage(damage, position(), this);
}

// ---- death ----

void WormRock::end(std::string_view picture, std::string_view sound) {
    flying = false;
    animation(picture);
    playSound(sound);
}
// Called when the host reports the rock's death. If this copy has nearly landed, the host's has hit the Kolv,
// so this one does, too.
void WormRock::animateDeath() {
    constexpr double NEARLY_LANDED_SECONDS = 0.3;
    // With a delay of 0.2, a rise of 0.8 and a fall of 1 second, a copy counts as landed after 1.7
    // seconds.
    bool landed =
        alive() && !leaving && leap.time > leap.delay + leap.rise + leap.fall - NEARLY_LANDED_SECONDS;
    landed ? hitKolv() : end("destroyed", "DieSoundDestroyed");
}
void WormRock::kolvReflectsDamage(double returnedDamage, double, double, double) {
    receiveDamage = returnedDamage;
}
void WormRock::kolvAbsorbsDamage() {
    if (dead) return;
    die();
    end("destroyed", "DieSoundDestroyed");
}
