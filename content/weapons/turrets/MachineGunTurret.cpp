/*
 * Aims and fires one gun. Each physics step checks the wave and the target, turns the barrel and
 * counts down to the next shot. If the target is gone, the host looks for the nearest one and
 * sends its id through setTarget, which also runs on the host itself. Every peer then fires by its
 * own countdown, with dice seeded by the monster's id.
 */
#include "content/weapons/turrets/MachineGunTurret.h"
#include "content/monster/DirectProjectile.h"
#include "content/monster/Monster.h"
#include "content/weapons/Battlefield.h"
#include "engine/net/Call.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(MachineGunTurret, c) { c.remote("setTarget", &MachineGunTurret::setTarget, FromHost); }

namespace {
constexpr double SHOT_RANGE = 1000, SPRAY_RADIANS = 0.04;
constexpr double AIM_FOLLOW_RATE = 10; // how quickly the picture of the barrel follows its aim
constexpr double SHORTEST_PAUSE_SECONDS = 0.05;
} // namespace

void MachineGunTurret::onBuilt() {
    join("lostL");
    // onReady and setBarrelSize use gun without a check, so it has to be found before them.
    gun = child<AnimatedSprite>("Gun");
}
void MachineGunTurret::onReady() {
    gun->setRotation(left ? -PI / 4 : PI / 4);
    Data->follow(this, teamId + ".turrets.machinegunbarrelsize", &MachineGunTurret::setBarrelSize);
    Style->init(this);
}
void MachineGunTurret::setBarrelSize(int size) {
    // The number becomes part of an animation's name, and the gun's pictures exist for sizes 0 to
    // 3 only.
    barrelSize = std::to_string(std::clamp(size, 0, 3));
    gun->play("rest" + barrelSize);
}

// ---- targets ----

bool MachineGunTurret::canTarget(const Hittable& monster) const {
    auto known = as<const Monster>(&monster);
    double x = monster.getCenter().x;
    // A target that isn't a Monster only has to be on the right side and open to hits; the checks
    // for life and invulnerability need a Monster.
    return (left ? x <= thresholdX : x >= thresholdX) && monster.canBeHit() &&
           (!known || (known->alive() && !known->invulnerable));
}

void MachineGunTurret::findTarget() {
    Hittable* nearest = nullptr;
    auto way = [&](const Hittable& monster) { return monster.getCenter().distanceTo(globalPosition()); };
    tree().each<Hittable>(teamId + "-monster", [&](Hittable& each) {
        if (canTarget(each) && (!nearest || way(each) < way(*nearest))) nearest = &each;
    });
    if (nearest)
        Network->rpcIfState(remote(this, &MachineGunTurret::setTarget, nearest->monsterId()),
                            LEVEL_STAGE_SYNC, HERE_TOO);
}

void MachineGunTurret::setTarget(int64_t monsterUID) {
    auto director = WaveDirector::of(teamId);
    Hittable* next = director ? director->getMonster(monsterUID) : nullptr;
    // An unknown id keeps the old target. The same id again must not reseed the dice, or the spray
    // would start over.
    if (!next || next == target.get()) return;
    target = next;
    dice.setSeed(uint64_t(monsterUID));
}

// ---- each step ----

void MachineGunTurret::physicsStep(double dt) {
    if (lost) return;
    if (!Data->ofOr(teamId, ".monsters.wavepresent", false)) return void(target = nullptr);
    if (!target || !canTarget(*target)) {
        // The countdown stands still without a target, so what is left of the pause still applies
        // to the next one.
        target = nullptr;
        if (Network->isServer()) findTarget();
        return;
    }
    // The barrel points up in its picture, so a target straight to the right, at angle 0, needs a
    // quarter turn.
    double aim = (target->getCenter() - globalPosition()).angle() + PI / 2;
    gun->setRotation(gun->rotation() +
                     angleDifference(gun->rotation(), aim) * std::min(1.0, dt * AIM_FOLLOW_RATE));
    shotCooldown -= dt;
    if (shotCooldown <= 0) shoot();
}

void MachineGunTurret::shoot() {
    auto real = [this](std::string_view key) { return Data->ofOr(teamId, key, 0).real(); };
    // A missing setting reads as 0; the lower limit then still allows at most twenty shots a
    // second.
    shotCooldown = std::max(SHORTEST_PAUSE_SECONDS, real(".turrets.machineguntimebetweenshots"));
    auto shot = makeScene<DirectProjectile>("content/gadgets/autocannon/AutoCannonShot");
    shot->animationSuffix = "_1";
    shot->teamId = teamId, shot->damageSource = "turretsmachinegun";
    shot->damage = int(real(".turrets.machinegundamage"));
    // Each shot draws twice from dice, first for speed and then for spray. All peers must keep
    // this number and order of draws, or their shots drift apart. The speed must also be known
    // before meetingPoint uses it.
    shot->speed = std::max(1.0, real(".turrets.machinegunshotspeed") * dice.real(0.9, 1.1));

    Vec2 muzzle = gun->child<Node2D>("ProjectilePosition")->globalPosition(),
         aim = DirectProjectile::meetingPoint(*target, muzzle, shot->speed);
    shot->setPosition(muzzle);
    shot->origin = globalPosition();
    // The goal lies 1000 pixels from the muzzle, not at the monster. At that distance the spray of
    // 0.04 radians is about 40 pixels to either side.
    shot->target =
        muzzle + (aim - muzzle).normalized().rotated(dice.real(-SPRAY_RADIANS, SPRAY_RADIANS)) * SHOT_RANGE;
    shot->setToDamageMonsters();
    Battlefield::add(shot);
    gun->restart("fire" + barrelSize);
    child<Sound>("ShotSound")->startSound();
}
