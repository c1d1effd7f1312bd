// The part of a Kolv that handles hits, and heals it once in a wave that does much damage.
#include "content/kolv/CracksOverlay.h"
#include "content/kolv/Foes.h"
#include "content/kolv/HealEffect.h"
#include "content/kolv/Kolv.h"
#include "game/GameWorld.h"
#include "systems/audio/Sound.h"

namespace {
// Weaker hits, such as those of monsters that drill, have sounds of their own.
constexpr double LEAST_AUDIBLE_DAMAGE = 3;
constexpr double SECONDS_BETWEEN_HIT_SOUNDS = 0.2;
constexpr double MELEE_ZAP_PAUSE_FACTOR = 5; // times the usual pause between two flashes
// Share of the damage that gets through: 0.75 for a reduction of 0.25. The limits keep a reduction
// above 1 from healing the Kolv and one below 0 from adding damage.
double passing(double reduction) { return clamp(1 - reduction, 0, 1); }
} // namespace

double Kolv::incoming(int rawDamage) const {
    return rawDamage * Data->real(teamId, ".kolv.incomingdamagemodifier");
}
// The team's modifier applies before the shield, so the shield has to absorb damage that is
// already scaled. `shield` must be set by then; environmental hits do without it.
double Kolv::behindShield(int rawDamage, Vec2 position) {
    return shield->absorbDamage(incoming(rawDamage), position);
}

// Callers pass only damage above 0. The health changes on the host alone, but cracks, sound and
// the sums for the auto-heal follow on every machine that runs this.
void Kolv::suffer(double damage, Vec2 position) {
    Data->changeKolvHealth(-damage, teamId);
    if (cracks) cracks->hit(position, damage);
    auto sound = child<Sound>("HullHit");
    bool isHeard = sound && sound->shouldPlay &&
                   sound->position() < SECONDS_BETWEEN_HIT_SOUNDS; // many sounds at once would be too loud
    if (sound && !isHeard && damage >= LEAST_AUDIBLE_DAMAGE) sound->startSound();
    handleSustainedDamage(damage);
}

// Environmental damage counts at most once a frame, whatever its source.
void Kolv::requestEnvironmentalDamage(int rawDamage, const std::string& source, Vec2 position) {
    uint64_t now = Program::current->frames;
    // Stores the frame even if this hit turns out to do nothing, so a second one in the same frame
    // is neither suffered nor tracked.
    if (std::exchange(lastEnvironmentalDamageFrame, now) == now) return;
    double damage = incoming(rawDamage);
    if (damage > 0) suffer(damage, position);
    trackDamage(source, damage);
}

void Kolv::requestProjectileDamage(int rawDamage, Vec2 position, Attacker* requester) {
    double damage =
        behindShield(rawDamage, position) * passing(Data->real(teamId, ".kolv.projectiledamagereduction"));
    // The sign picks the answer: above 0 the hit lands, exactly 0 is absorbed, and a negative
    // result from the shield is reflected. A full reduction makes it 0, thus absorbed.
    if (damage > 0) {
        suffer(damage, position);
        requester->kolvAcceptsDamage();
    } else if (damage == 0)
        requester->kolvAbsorbsDamage();
    else
        requester->kolvReflectsDamage();
    trackDamage(requester->damageSource, damage);
}

void Kolv::requestMeleeDamage(int rawDamage, Vec2 position, Attacker* requester) {
    double damage =
        behindShield(rawDamage, position) * passing(Data->real(teamId, ".kolv.meleedamagereduction"));
    double thorn = Data->real(teamId, ".kolv.meleethorndamage");
    if (damage > 0) suffer(damage, position);
    // With thorns, a hit can both cost health and be reflected. Without them, only a hit that did
    // no damage is reflected.
    if (thorn > 0 || damage <= 0) {
        if (auto monster = as<Hittable>(requester)) shield->zapMonsters({monster}, MELEE_ZAP_PAUSE_FACTOR);
        requester->kolvReflectsDamage(thorn);
    } else
        requester->kolvAcceptsDamage();
    trackDamage(requester->damageSource, damage);
}

// A beam without damage gets no answer and simply goes on.
void Kolv::requestBeamDamage(int rawDamage, Vec2 position, Attacker* requester) {
    double reductions = Data->real(teamId, ".kolv.meleedamagereduction") +
                        Data->real(teamId, ".kolv.projectiledamagereduction");
    // Beams meet the mean of both reductions: 0.4 and 0.2 let 0.7 of the damage through.
    double damage = behindShield(rawDamage, position) * passing(reductions / 2);
    if (damage <= 0) return;
    suffer(damage, position);
    requester->kolvAcceptsDamage();
    trackDamage(requester->damageSource, damage);
}

void Kolv::trackDamage(const std::string& source, double value) {
    if (source.empty())
        Logger->error("Tried to track damage for monster but source was empty string.");
    else
        GameWorld->trackedDamageReceivedByTeamId[teamId][source] += value;
    if (auto director = WaveDirector::of(teamId)) director->kolvLostHealth(value);
}

// ---- healing ----

void Kolv::handleSustainedDamage(double damage) {
    damageOnWave += damage;
    double threshold = Data->real(teamId, ".kolv.autohealdamagethreshold");
    // Damage counts against what earlier heals gave back. With a threshold of 100 and an amount of
    // 40, the first heal comes at 100 damage, the second at 140.
    if (remainingHeals <= 0 || threshold <= 0 || damageOnWave - autohealOnWave < threshold) return;
    --remainingHeals;
    autoRepairAmount = Data->real(teamId, ".kolv.autohealamount");
    autohealOnWave += autoRepairAmount;
    autoheal();
}

void Kolv::autoheal() {
    if (auto effect = child<HealEffect>("HealEffect")) effect->start();
    if (auto sound = child<Sound>("Autoheal")) sound->startSound();
}
