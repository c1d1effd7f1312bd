#include "content/monster/driller/Driller.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(Driller, c) { MonsterKind::add<Driller>(5, "driller", {"walk", 95, 95}); }

namespace {
constexpr double DAMAGE_UNIT = 2; // damage is dealt in portions of this size
// A team can buy thorns for its Kolv, which hurt an attacker with each blow. As a driller deals its damage in
// many small blows, the thorns ignore those that follow too soon.
constexpr double SECONDS_BETWEEN_THORN_HITS = 1;
constexpr std::string_view PICTURES[] = {"walk", "settle", "attack_prepare", "idle", "attack_in", "attack"};
} // namespace

Bytes Driller::getSpawnData(const std::string& variant, const std::string& teamId) {
    return beginSpawnData("driller", variant, teamId).data;
}
void Driller::init() {
    Super::init();
    drill(phase == Phase::DRILL);
}
void Driller::record(Record& r) { Super::record(r), r.choice(phase, Phase::DIE), r.real(damageSum); }

// ---- phases ----

void Driller::enter(Phase next) {
    phase = next;
    animation(PICTURES[size_t(next)]);
    drill(next == Phase::DRILL);
}
void Driller::animationEnded() {
    if (phase > Phase::WALK && phase < Phase::DRILL) enter(Phase(int(phase) + 1));
}

// Plays the effects of certain frames: when it kneels down, and when its drill meets the hull.
void Driller::frameShown(int frame) {
    bool settles = phase == Phase::SETTLE && frame == 6, hits = phase == Phase::DRILL_IN && frame == 9;
    if (!settles && !hits) return Super::frameShown(frame);
    InputSystem->shake(100, 1, 32, position());
    playSound(settles ? "SettleSound" : "ImpactSound");
}

void Driller::drill(bool on) {
    for (auto dust : {"Particles1", "Particles2"}) child<Particles>(dust)->setEmitting(on);
    auto sound = child<Sound>("PunchSound");
    on ? sound->startSound() : sound->stop();
}
void Driller::subProcess(double dt) {
    Super::subProcess(dt);
    if (phase != Phase::DRILL) return;
    sinceThorn += dt;
    damageSum += dt * Data->real(techId, ".damage") * damageModifier;
    if (damageSum < DAMAGE_UNIT) return;
    damageSum -= DAMAGE_UNIT;
    InputSystem->shake(20, 0.2, 8, position());
    if (Kolv* kolv = Level->getKolv(teamId))
        kolv->requestMeleeDamage(int(DAMAGE_UNIT), hitPosition->globalPosition(), this);
}
void Driller::kolvReflectsDamage(double returnedDamage, double returnedSpeed, double modifier,
                                 double duration) {
    if (returnedDamage <= 0 || sinceThorn < SECONDS_BETWEEN_THORN_HITS) return;
    sinceThorn = 0;
    Super::kolvReflectsDamage(returnedDamage, returnedSpeed, modifier, duration);
}

// ---- stun and death ----

void Driller::handleFullStun() { drill(false); }
void Driller::resumeAfterStagger() { drill(phase == Phase::DRILL); }
void Driller::animateDeath() {
    drill(false);
    child<Sound>("SettleSound")->stop();
    animation(phase == Phase::WALK ? "die_walk" : "die_attack");
    phase = Phase::DIE;
    playSound("DieSound");
}
