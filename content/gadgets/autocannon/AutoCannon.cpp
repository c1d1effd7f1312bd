/*
 * Moves a cannon along its rail, aims at the nearest monster and fires. fight holds on to a target
 * until it can't be hit any more, waits briefly after a change, then turns and shoots once the aim
 * is right and the cooldown is over. shoot handles one shot's timing, sound and animation, and
 * calls fire for each bullet. The style number is part of the animation names, so a change of
 * style restarts the animation.
 */
#include "content/gadgets/autocannon/AutoCannon.h"
#include "content/kolv/Kolv.h"
#include "content/monster/DirectProjectile.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(AutoCannon, c) {}

namespace {
constexpr double RAIL_SHARE_PER_SECOND = 0.4; // how far a cannon of speed 1 moves
constexpr double AIM_DELAY_SECONDS = 0.15;    // long enough for all peers to know the new target
constexpr double HIGH_PITCH = 0.25;
constexpr double SHOT_RANGE = 1000;
const char* const FIRE_SOUNDS[] = {"FireSound", "FireHeavySound", "FireFastSound"};
} // namespace

void AutoCannon::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    sprite->finished.connect(this, &AutoCannon::onStopped);
}
void AutoCannon::onReady() {
    Data->follow(this, teamId + ".autocannon.cannonstyle", &AutoCannon::setStyle);
    Style->init(this);
}

void AutoCannon::setStyle(int number) {
    // The clamp keeps this a single digit from 0 to 2, which shoot turns back into an index of
    // FIRE_SOUNDS.
    cannonStyle = std::to_string(clamp(number, 0, 2));
    sprite->play((active ? "start_" : "asleep_") + cannonStyle);
}

// ---- awake and asleep ----

void AutoCannon::start() {
    sprite->play("start_" + cannonStyle);
    child<Sound>("ActivateSound")->startSound();
}
void AutoCannon::stop() {
    sprite->play("stop_" + cannonStyle);
    child<Sound>("MoveSound")->stopIfPlaying();
    child<Sound>("StopSound")->startSound();
}
void AutoCannon::onStopped() {
    // The signal also comes after other animations; only the one for stopping leads on to sleep.
    if (sprite->animation().starts_with("stop_")) sprite->play("asleep_" + cannonStyle);
}

// ---- battle ----

void AutoCannon::fight(double dt) {
    // This runs down even without a target, so a cannon that has waited long enough can fire as
    // soon as it aims.
    shotCooldown -= dt;
    if (!target || !target->canBeHit()) setTarget(nearest(&Hittable::canBeHit));
    auto moving = child<Sound>("MoveSound");
    if (!target || !target->canBeHit()) return moving->stopIfPlaying();
    if (std::exchange(aimedAt, target->monsterId()) != aimedAt) {
        // Peers that aim at the same monster thus start from the same random numbers for speed and
        // spray.
        dice.setSeed(uint64_t(aimedAt));
        looking = AIM_DELAY_SECONDS;
    }
    if ((looking -= dt) > 0) return moving->stopIfPlaying();
    double place = pathProbe->share();
    bool aims = turnTo(target->getCenter(), RAIL_SHARE_PER_SECOND * value(".autocannon.speed") * dt);
    // The sound follows real movement: it stops when the cannon has not moved along the rail in
    // this step, even if it is still turning.
    pathProbe->share() == place ? moving->stopIfPlaying() : moving->startIfNotPlaying();
    if (aims && shotCooldown <= 0) shoot();
}

void AutoCannon::shoot() {
    // The lower limit prevents a division by zero: 2 seconds between shots become 20 at most.
    shotCooldown = value(".autocannon.timebetweenshots") / std::max(0.1, value(".autocannon.rateoffire"));
    auto shot = child<Sound>(FIRE_SOUNDS[cannonStyle[0] - '0']);
    shot->setAdditionalPitch(value(".autocannon.highpitch") != 0 ? HIGH_PITCH : 0);
    shot->startSound();
    sprite->restart("fire_" + cannonStyle);
    for (int bullet = 0, count = std::max(1, int(value(".autocannon.shotgun"))); bullet < count; ++bullet)
        fire();
}

void AutoCannon::fire() {
    // Shots become siblings of the Kolv, so they don't move along with the cannon.
    auto world = ancestor<Kolv>()->parent()->as2D();
    auto shot = makeScene<DirectProjectile>("content/gadgets/autocannon/AutoCannonShot");
    Vec2 from = child<Node2D>("Muzzle")->globalPosition();
    double spray = value(".autocannon.spray");
    shot->animationSuffix = "_" + std::to_string(int(value(".autocannon.bullet")));
    shot->teamId = teamId, shot->damageSource = techId;
    shot->damage = int(value(".autocannon.damage"));
    shot->speed = value(".autocannon.shotspeed") * dice.real(0.9, 1.1);
    shot->setPosition(world ? world->toLocal(from) : from);
    shot->origin = shot->position();
    // The speed has to be rolled before this, because the meeting point depends on it. Each bullet
    // of a volley has its own speed and angle.
    Vec2 aim = DirectProjectile::meetingPoint(*target, from, std::max(1.0, shot->speed));
    // Only the direction to the meeting point counts; the shot's goal lies 1000 pixels away,
    // beyond a nearer monster.
    shot->target = shot->origin + (aim - from).normalized().rotated(dice.real(-spray, spray)) * SHOT_RANGE;
    shot->setToDamageMonsters();
    ancestor<Kolv>()->parent()->add(shot);
}

void AutoCannon::keep(SaveRecord& save) {
    SecondaryWeapon::keep(save);
    save.forPeers(shotCooldown);
}
