#include "content/monster/tormentor/Tormentor.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/monster/tormentor/TormentorBeam.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(Tormentor, c) { MonsterKind::add<Tormentor>(8, "tormentor", {"beam", 30, 62}); }

namespace {
constexpr double DAMAGE_UNIT = 2; // damage is dealt in portions of this size
// As the tormentor stands up, the most health that it can have falls by one of this many equal parts in each
// frame.
constexpr int HEALTH_PARTS = 53;
// While the tormentor stands up, its hitbox changes in these frames.
constexpr int RISING_HITBOX_FRAME = 10, BEAM_HITBOX_FRAME = 22;
} // namespace

Bytes Tormentor::getSpawnData(const std::string& variant, const std::string& teamId) {
    return beginSpawnData("tormentor", variant, teamId).data;
}
void Tormentor::onBuilt() {
    Super::onBuilt();
    beam = child<TormentorBeam>("TormentorBeam");
}
void Tormentor::init() {
    Super::init();
    beamNoise.seed = uint64_t(UID);
    if (phase == Phase::BEAM) setBeaming(true);
    if (!createdDueToFullSync) playSound("EnterSound");
}
void Tormentor::record(Record& r) {
    Super::record(r);
    r.choice(phase, Phase::DIE), r.real(damageSum), r.real(beamNoiseTime);
}

// ---- arrival ----

double Tormentor::stride() const {
    // Speed factors for the frames of "walk".
    constexpr double STRIDES[] = {1, 0, 0, 1, 1.5, 1.5, 1.5, 0, 1, 1.5, 1.5, 1.5};
    return STRIDES[size_t(sprite->shownFrame()) % std::size(STRIDES)];
}
void Tormentor::subProcess(double dt) { phase == Phase::BEAM ? burn(dt) : Super::subProcess(dt * stride()); }
void Tormentor::arrive() {
    phase = Phase::TRANSFORM_TO_BEAM;
    animation("transform_to_beam");
}

// ---- standing up ----

void Tormentor::frameShown(int frame) {
    if (phase != Phase::TRANSFORM_TO_BEAM) return Super::frameShown(frame);
    currentHealth =
        std::min(currentHealth, std::max(1.0f, maxHealth * float(HEALTH_PARTS - frame) / HEALTH_PARTS));
    if (frame == 5) {
        playSound("TransformSound");
        minStunLevel = 1;
        stunPriority = 0;
    }
    if (frame == RISING_HITBOX_FRAME || frame == BEAM_HITBOX_FRAME) updateHitboxState();
}
std::string_view Tormentor::hitArea() const {
    if (phase != Phase::TRANSFORM_TO_BEAM) return Super::hitArea();
    int frame = sprite->shownFrame();
    return frame < RISING_HITBOX_FRAME ? "default" : frame < BEAM_HITBOX_FRAME ? "rising" : "beam";
}
void Tormentor::animationEnded() {
    if (phase != Phase::TRANSFORM_TO_BEAM) return;
    phase = Phase::BEAM;
    animation("beam");
    setBeaming(true);
    playSound("BeamStartSound");
}

// ---- the beam ----

void Tormentor::setBeaming(bool on) {
    beam->setBurning(on);
    auto hum = child<Sound>("BeamSound");
    on ? hum->startSound() : hum->stop();
}
void Tormentor::burn(double dt) {
    // How fast the beam wanders along the hull: steps a second through `beamNoise`.
    constexpr double USUAL_PACE = 50, LEAPING_PACE = 1500;
    Kolv* kolv = Level->getKolv(teamId);
    if (!kolv || !meleeTarget) return;
    beamNoiseTime += dt * (dice.chance(0.1) ? LEAPING_PACE : USUAL_PACE);
    auto& line = *meleeTarget->curve;
    beam->aim(line.at(line.length() * (beamNoise.at(beamNoiseTime) * 0.5 + 0.5)), dt);
    damageSum += dt * Data->real(techId, ".damage") * damageModifier;
    if (damageSum < DAMAGE_UNIT) return;
    damageSum -= DAMAGE_UNIT;
    InputSystem->teamShake(teamId, 20, 0.2, 8);
    kolv->requestBeamDamage(int(DAMAGE_UNIT), beam->target, this);
}

// ---- death ----

void Tormentor::animateDeath() {
    setBeaming(false);
    animation(phase == Phase::WALK ? "die_walk" : phase == Phase::BEAM ? "die_beam" : "die_upright");
    phase = Phase::DIE;
    playSound("DieSound");
}
// A tormentor that stands upright can't walk home, so it dies.
void Tormentor::startLeaving() { phase == Phase::WALK ? Super::startLeaving() : perish(); }
void Tormentor::leave(double dt) { Super::leave(dt * stride()); }
