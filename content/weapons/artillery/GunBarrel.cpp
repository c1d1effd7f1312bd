/*
 * Fires one machine gun for as long as its trigger is pressed. The owner calls proc() once per
 * step; it counts down the cooldown and, when that has run out, makes a bullet, starts a new
 * cooldown and plays flash, sound and recoil. The bullet's hits are passed on through the gun's
 * own signal.
 */
#include "content/weapons/artillery/GunBarrel.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/artillery/Bullet.h"
#include "content/weapons/artillery/MuzzleFlash.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(GunBarrel, c) { c.field("flip_h", &GunBarrel::flipH); }

namespace {
struct Model {
    double recoil, length; // of the barrel, in pixels
};
constexpr Model MODELS[] = {{4, 14}, {5, 15}, {3, 16}, {2, 17}, {1, 18}, {1, 19}, {1, 20}};
constexpr std::string_view SHOTS[] = {"MachineGunFire", "HomingRocket", "HomingRocket2"};
constexpr double SPREAD_RADIANS = 0.03, RECOIL_SECONDS = 0.2;
constexpr double DECIBELS_LOST_PER_SECOND = 36, MOST_DECIBELS_LOST = 6; // in rapid fire
} // namespace

double GunBarrel::getMachineGunReloadSpeedForTeam(std::string_view teamId) {
    return Data->real(teamId, ".artillery.machinegunreloadspeed");
}

void GunBarrel::onBuilt() {
    top = child<Sprite>("Top");
    muzzle = child<Node2D>("SpawnPoint");
    ejector = child<Node2D>("ShellEject");
    flash = child<MuzzleFlash>("MuzzleFlash");
    setBarrelSize(0);
}

void GunBarrel::setBarrelSize(int64_t index) {
    size = int(clamp<int64_t>(index, 0, std::size(MODELS) - 1));
    top->setFrame(size);
    // flipH takes effect only here, so a change to it shows after the next call.
    top->flipX = flipH;
    muzzle->setPosition({0, -MODELS[size].length});
}
Vec2 GunBarrel::getSpawnPoint() const { return muzzle->globalPosition(); }
Vec2 GunBarrel::getShellSpawnPosition() const { return ejector->globalPosition(); }

double GunBarrel::proc(double delta, double gunPressedValue, double delay) {
    // The delay is set before the subtraction, so this step already counts: a delay of 0.1 with a
    // delta of 0.02 leaves 0.08. The cooldown also runs while the trigger is released, so quick
    // tapping can't beat the reload time.
    if (delay > 0) gunCooldown = delay;
    if (gunCooldown > 0) gunCooldown -= delta;
    if (gunPressedValue <= 0) {
        fastFireVolume = 0;
        // `firing` stays true between the shots of a burst, so this sound plays once, on release.
        if (std::exchange(firing, false)) child<Sound>("ShellEjectSound")->startSound();
        return 0;
    }
    // Repeated subtraction can leave a tiny rest above 0, which would otherwise delay the shot by
    // a whole step.
    if (gunCooldown > 1e-9) return 0;
    fireGunBullet();
    // Raised after the shot, so the first one of a burst has full volume and later ones get
    // quieter.
    fastFireVolume = std::min(fastFireVolume + delta * DECIBELS_LOST_PER_SECOND, MOST_DECIBELS_LOST);
    return gunCooldown;
}

void GunBarrel::fireGunBullet() {
    InputSystem->shake(20, 0.4, 10, globalPosition());
    auto bullet = makeScene<Bullet>("content/weapons/artillery/Bullet");
    // Adding the count gives successive shots different seeds, and peers with the same count get
    // the same one.
    bullet->s = Level->levelSeed + shotsFired;
    bullet->teamId = teamId;
    bullet->setRotation(globalRotation() + Program::current->random.real(-SPREAD_RADIANS, SPREAD_RADIANS));
    bullet->setPosition(getSpawnPoint());
    bullet->hitMonster.connect(this, std::ref(hitMonster));
    firing = true;
    // The bullet reads its seed on entering the world, so that is set before; fire() needs a
    // bullet that is already there.
    Battlefield::add(bullet);
    bullet->fire(Data->real(teamId, ".artillery.machinegunbulletspeed"));

    gunCooldown = getMachineGunReloadSpeedForTeam(teamId);
    flash->reset(muzzle->position());
    auto kind = clamp<int64_t>(Data->whole(teamId, ".artillery.machinegunsound"), 0, std::size(SHOTS) - 1);
    auto sound = child<Sound>(SHOTS[kind]);
    sound->baseVolume = Data->real(teamId, ".artillery.machinegunbarrels") > 1 ? -fastFireVolume : 0;
    sound->startSound();

    if (recoil) recoil->kill();
    recoil = &tween()
                  .fromTo(top, "position:y", MODELS[size].recoil, 0, RECOIL_SECONDS)
                  .ease(Easing::Expo, Way::Out);
    ++shotsFired;
}
