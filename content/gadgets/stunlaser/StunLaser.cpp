/*
 * The laser goes round a cycle of waking up, searching and firing, and cooling down, which fight()
 * steers with three countdowns. In battle the host picks a target, the lamp turns towards it, and
 * the ray tells what the beam really meets. Whatever suitable monster that is gets held and
 * becomes the target. Beam, sparks and sounds are run from the same steps, but only the host deals
 * hits. showState() then derives pose and gauge from the countdowns.
 */
#include "content/gadgets/stunlaser/StunLaser.h"
#include "content/kolv/Kolv.h"
#include "content/monster/Monster.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/physics/RayNode.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(StunLaser, c) {}

namespace {
constexpr double MAX_RANGE = 450; // distance from the Kolv
// The search goes from priority 1 to this one: monsters of priority 0 are never targets.
constexpr int LAST_PRIORITY = 4;
constexpr double RAIL_SHARE_PER_SECOND = 0.4; // how far a laser of speed 1 moves
constexpr double START_SECONDS = 0.7, RECHARGE_SECONDS = 1;
constexpr double BEAM_LINGER_SECONDS = 0.1; // how long the beam stays after the last monster has left it
// Pixels that the beam reaches into the monster, so that it is seen to touch.
constexpr double BEAM_OVERLAP = 8;
constexpr double GAUGE_HEIGHT = 11;
// NEXT_STUN_SHARE: each further monster in the area gets this share of the stun of the one before it.
constexpr double AREA_LEAP_DISTANCE = 30, AREA_SPEED = 60, NEXT_STUN_SHARE = 0.85;
// Radii and number of the frames in the "bubble" sheet of StunLaserArt.cpp, which has to change
// along with them.
constexpr double FIRST_BUBBLE_RADIUS = 8, NEXT_BUBBLE_RADIUS = 4;
constexpr int BUBBLES = 14;
} // namespace

void StunLaser::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    gauge = child<Sprite>("Cannon");
    beam = child<Line>("LaserBeam");
    hitEffect = child<AnimatedSprite>("HitEffect");
    sparks = child<Particles>("HitParticles");
    smoke = child<Particles>("CooldownParticles");
    ray = child<RayNode>("RayCast2D");
    hitArea = child<Area>("BeamHitArea");
    bubble = hitArea->child<Sprite>("Bubble");
}
void StunLaser::onReady() {
    Data->follow(this, teamId + ".stunlaser.stage", &StunLaser::setStage);
    Data->follow(this, teamId + ".stunlaser.firetime", &StunLaser::setFireTime);
    Data->follow(this, teamId + ".stunlaser.stunarea", &StunLaser::setStunArea);
    Style->init(this);
}

void StunLaser::setStage(int number) {
    // There are pictures for stages 1 to 3 only. Stage 2 gives a beam 7 wide and 15 sparks with
    // speeds from 65 to 130.
    number = clamp(number, 1, 3);
    stage = std::to_string(number);
    beam->width = 3 + 2 * number;
    hitEffect->play(stage);
    child<Sound>("FireSound")->setAdditionalPitch(0.08 * (number - 1));
    sparks->amount = 5 + 5 * number;
    sparks->settings.own().speed = {35 + 15.0 * number, 70 + 30.0 * number};
}
// A longer fire time also counts for the present beam.
void StunLaser::setFireTime(double now, double before) {
    // Going from 4 to 5 seconds with 1.5 left gives 2.5. During a cooldown nothing needs to be
    // done, as its end sets the full new time.
    if (remainingCooldown <= 0) remainingFireTime = std::min(now, remainingFireTime + now - before);
}
// A radius of 0 switches the detection off, which is also how fire() knows that there is no area
// to stun.
void StunLaser::setStunArea(double radius) { hitArea->setDetects(radius > 0); }

// ---- awake and asleep ----

void StunLaser::start() {
    // During a cooldown fight() does the waking, once the lamp has cooled.
    if (remainingCooldown <= 0) wake(START_SECONDS);
}
void StunLaser::stop() {
    // The countdowns stay as they are, so stopping neither refills the fire time nor shortens a
    // cooldown.
    stopFire();
    child<Sound>("MoveSound")->stopIfPlaying();
}
void StunLaser::wake(double seconds) {
    animatingCountdown = seconds;
    child<Sound>("ActivateSound")->startSound();
}

// ---- battle ----

void StunLaser::fight(double dt) {
    if (animatingCountdown > 0) {
        // Nothing else runs during the animation, neither aiming nor the other countdowns.
        animatingCountdown -= dt;
        return;
    }
    if (remainingCooldown > 0) {
        remainingCooldown -= dt;
        if (remainingCooldown <= 0) {
            remainingFireTime = value(".stunlaser.firetime");
            return wake(RECHARGE_SECONDS);
        }
        // With the upgrade the lamp goes on to aim while it cools, but the last line of this
        // method still keeps it from shooting.
        if (value(".stunlaser.trackingincooldown") == 0) return;
    } else if (firing && (remainingFireTime -= dt) <= 0)
        return startCooldown();
    // A target that is still valid is kept, even if a more urgent monster has appeared.
    if (!target || !canTarget(*target)) findTarget();
    aim(dt);
    if (remainingCooldown <= 0) shootAhead(dt);
}

bool StunLaser::canTarget(const Hittable& other) const {
    auto monster = dynamic_cast<const Monster*>(&other);
    Kolv* kolv = Level->getKolv(teamId);
    // The range is measured from the Kolv, not from the lamp. Without a Kolv nothing can be a
    // target.
    return monster && kolv && monster->alive() && monster->stunPriority > 0 && !monster->invulnerable &&
           monster->canBeHit() && monster->globalPosition().distanceTo(kolv->globalPosition()) < MAX_RANGE;
}

void StunLaser::findTarget() {
    if (!Network->isServer()) return;
    Hittable* found = nullptr;
    // Priority 1 is the most urgent. A monster of priority 1 far away is taken before one of
    // priority 2 close by, and distance only decides among equals.
    for (int priority = 1; priority <= LAST_PRIORITY && !found; ++priority)
        found = nearest([&](const Hittable& each) {
            // canTarget() has to come first: it rules out whatever isn't a Monster, for which the
            // cast to a reference would throw.
            return canTarget(each) && dynamic_cast<const Monster&>(each).stunPriority == priority;
        });
    // Null, when nothing was found, clears the old target.
    setTarget(found);
}

void StunLaser::aim(double dt) {
    double place = pathProbe->share();
    if (target) turnTo(target->getCenter(), RAIL_SHARE_PER_SECOND * value(".stunlaser.speed") * dt);
    auto moving = child<Sound>("MoveSound");
    // Comparing the place on the rail before and after the turn keeps the sound silent when the
    // lamp is at rest, be it for lack of a target or because it has arrived.
    pathProbe->share() == place ? moving->stopIfPlaying() : moving->startIfNotPlaying();
}

// The beam holds any monster that it meets, also on its way to another target.
void StunLaser::shootAhead(double dt) {
    auto monster = as<Monster>(ray->object());
    if (monster && canTarget(*monster)) {
        setTarget(monster);
        return fire(*monster, dt);
    }
    missedFor += dt;
    // Meeting a monster that can't be held ends the beam at once. Meeting none ends it only after
    // the linger time, so short gaps don't make it flicker.
    if (monster || missedFor > BEAM_LINGER_SECONDS) stopFire();
}

void StunLaser::fire(Monster& monster, double dt) {
    missedFor = 0;
    // In the lamp's own coordinates the beam points straight up. A hit 200 pixels away gives (0,
    // -208).
    Vec2 end(0, -globalPosition().distanceTo(ray->point()) - BEAM_OVERLAP);
    double stun = value(".stunlaser.stunstrength");
    if (Network->isServer()) monster.hit(techId, 0, stun);
    if (hitArea->detects()) stunAround(end, stun, dt);
    beam->points[1] = end;
    hitEffect->setPosition(end);
    sparks->setPosition(end);
    // The lines above follow the monster in each step. Those below run only in the step in which
    // the beam starts.
    if (std::exchange(firing, true)) return;
    beam->show(), hitEffect->show();
    sparks->setEmitting(true);
    child<Sound>("FireSound")->startSound();
    tellPeers();
}

void StunLaser::stunAround(Vec2 end, double stun, double dt) {
    // The bubble jumps when it was hidden or the beam's end is more than 30 pixels away. Otherwise
    // it creeps after the end, so a small move of the beam drags it along.
    bool leaps = !hitArea->isVisible() || hitArea->position().distanceTo(end) > AREA_LEAP_DISTANCE;
    hitArea->setPosition(leaps ? end : hitArea->position().moveToward(end, AREA_SPEED * dt));
    // Cancels the turn of the lamp, so the bubble stays upright.
    hitArea->setRotation(-globalRotation());
    hitArea->show();
    child<Sound>("StunAreaSound")->startIfNotPlaying();

    std::vector<Monster*> caught;
    if (!leaps) // after a leap the area still lists the monsters of its last place
        for (Area* each : hitArea->areas())
            if (auto monster = as<Monster>(foeOf(teamId, each))) caught.push_back(monster);
    // The cast comes before the subtraction because size() is unsigned and would wrap round at 0.
    // With nobody caught this is -1, which makes the circle one growth step smaller, and the max()
    // below keeps it at 1 or more.
    double others = double(caught.size()) - 1;
    double radius =
        std::max(1.0, value(".stunlaser.stunarea") + others * value(".stunlaser.areagrowthpermonster"));
    hitArea->child<Shape>()->setCircle(radius);
    // An area of 20 that grows by 2 per monster is 24 wide in radius with three caught. That gives
    // (24 - 8) / 4 + 0.5, cut to frame 4, whose drawn radius is 24 too.
    bubble->setFrame(clamp(int((radius - FIRST_BUBBLE_RADIUS) / NEXT_BUBBLE_RADIUS + 0.5), 0, BUBBLES - 1));
    if (!Network->isServer()) return;
    stun *= value(".stunlaser.areastunstrength");
    for (Monster* monster : caught) {
        // Damage grows with the company: one monster alone takes none, and of three each takes
        // twice the value per second. A stun of 0.5 goes on as 0.425 and then about 0.36, in the
        // order of the area's list.
        monster->hit(techId, others * value(".stunlaser.damagepermonster") * dt, stun);
        stun *= NEXT_STUN_SHARE;
    }
}

void StunLaser::stopFire() {
    // Lets only the first call through, as shootAhead() may call this in each step and the stop
    // sound would start over. Hiding the area also makes the next bubble jump to its place.
    if (!std::exchange(firing, false)) return;
    beam->hide(), hitEffect->hide(), hitArea->hide();
    sparks->setEmitting(false);
    for (auto loop : {"FireSound", "StunAreaSound"}) child<Sound>(loop)->stopIfPlaying();
    child<Sound>("StopSound")->startSound();
    tellPeers();
}
void StunLaser::startCooldown() {
    remainingCooldown = value(".stunlaser.cooldown");
    stopFire();
    child<Sound>("MoveSound")->stopIfPlaying();
}

void StunLaser::tellPeers() {
    if (Network->isServer()) child<StateSynchronizer>()->changed();
}
void StunLaser::keep(SaveRecord& save) {
    SecondaryWeapon::keep(save);
    save.forPeers(animatingCountdown).forPeers(remainingFireTime).forPeers(remainingCooldown);
}

// ---- pictures ----

void StunLaser::physicsStep(double dt) {
    // The base class goes first, so that the pictures show the state after this step.
    SecondaryWeapon::physicsStep(dt);
    showState(dt);
}

void StunLaser::showState(double dt) {
    bool isHot = active && remainingCooldown > 0;
    double full = std::max(0.1, value(".stunlaser.firetime"));
    double left = active && !isHot ? clamp(remainingFireTime / full, 0, 1) : 0;
    // Waking fills the gauge and cooling or switching off empties it, a full one in 0.7 seconds.
    charge = moveToward(charge, left, dt / START_SECONDS);
    // Rounding up keeps at least one pixel visible until the charge is really 0.
    double high = std::ceil(GAUGE_HEIGHT * charge);
    gauge->setVisible(high > 0);
    gauge->regionSize.y = high;
    gauge->scroll.y = gauge->offset.y = GAUGE_HEIGHT - high;
    smoke->setEmitting(isHot);
    // The first match wins, so heat hides all other poses. The lids close while the gauge still
    // empties, and "off_" follows when it is empty.
    const char* pose = isHot                    ? "cooldown_"
                       : !active                ? charge > 0 ? "shutdown_" : "off_"
                       : firing                 ? "shoot_"
                       : animatingCountdown > 0 ? "start_"
                                                : "move_";
    sprite->ensure(pose + stage);
}
