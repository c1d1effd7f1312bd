// The part of the sword whose blade leaves the carriage, in a stab or a throw.
#include "content/weapons/Battlefield.h"
#include "content/weapons/sword/JavelinBlade.h"
#include "content/weapons/sword/SwordWeapon.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"

namespace {
constexpr Vec2 bladeBasePos{0, -4};
constexpr double TRAIL_SPACING = 2;        // pixels between points of the trail
constexpr double FULL_SPEED_DISTANCE = 40; // pixels; a stab begins with a fifth of its full speed
constexpr double STEERING_RATE = 13;
constexpr double SHORTEST_RANGE = 10, LEAST_HEIGHT = 6;
constexpr double REST_AFTER_THROW_SECONDS = 0.1;
} // namespace

// The lower limit also keeps the divisions by the range in fly and sheathe from dividing by zero.
double SwordWeapon::range() const { return std::max(SHORTEST_RANGE, real(".sword.stabrange")); }

// ---- the way out ----

void SwordWeapon::extend() {
    // The owner's call starts this on every peer, and setInitialData uses it to rebuild a stab
    // that is already under way. A stopped weapon ignores it.
    if (!started) return;
    extending = true;
    retracting = calledBack = false;
    // This also stops the carriage. While bladeExtension is above 0, steer gives it no new
    // acceleration.
    bladeExtension = speed = extendRotation = extendPause = cooldown = 0;
    remainingPierceDamage = int(real(".sword.stabdamage"));
    blade->setPosition(bladeBasePos);
    blade->setRotation(0);
    // The trail needs at least two points during a stab, the fixed start and the blade itself,
    // because fly and comeHome look at the last but one.
    trail->points = {{}, bladeBasePos};
    for (auto fin : {arrowLeft, arrowRight}) fin->setVisible(arrowHead > 0);
    arrowShape->setOff(arrowHead == 0);
    if (int bomb = int(real(".sword.stabexplosive")); bomb > 0) {
        bombTip->setFrame(bomb - 1);
        bombTip->show();
    }
    baseEffect->restart("networkImpact");
    playBlade("cooldown");
    moveParticles->setEmitting(true);
    sound("ChargeSound")->startSound();
    moveSound->setAdditionalVolume(0);
    shake(30, 0.1);
}

void SwordWeapon::fly(double dt) {
    // Only the owner decides to turn back when the trigger is released; the other peers wait for
    // its call. As this comes before the pause, letting go also ends a halted stab.
    if (isMine() && !calledBack && fireValue <= 0) return turnBack();
    if (extendPause > 0) return void(extendPause -= dt);
    double common = real(".sword.stabspeed"), fastest = real(".sword.extendspeed") * common;
    // A fully pressed special key makes the blade 2.5 times as fast.
    if (value(".sword.stabmanualspeedup")) fastest *= 1 + 1.5 * specialValue;
    // The speed grows with the distance covered: 20% at the start, 60% after 20 pixels, and all of
    // it from 40 pixels on.
    double way = dt * fastest * (0.2 + 0.8 * std::min(1.0, bladeExtension / FULL_SPEED_DISTANCE));
    moveSound->setPitch(4 + 4 * clamp(bladeExtension / range(), 0, 1));
    // A blade that was called back flies only as far as the owner's did. On other peers, one that
    // reaches the full range without a call waits there.
    double end = calledBack ? maxExtension : range();
    bladeExtension = std::min(bladeExtension + way, end);
    if (bladeExtension >= end) {
        if (calledBack)
            beginWayHome();
        else if (isMine())
            turnBack();
        return;
    }
    double turn = move.x * std::max(0.4, real(".sword.extendmove") * common);
    // The turning speed approaches its goal by a share of the difference, about 22% in a step of
    // 1/60 second. The limit of 1 keeps a long step from overshooting.
    extendRotation += std::min(dt * STEERING_RATE, 1.0) * (turn - extendRotation);
    blade->setRotation(blade->rotation() + dt * extendRotation);
    blade->setPosition(blade->position() + Vec2::UP.rotated(blade->rotation()) * way);
    // This has to come before the trail is updated, so that the trail records the place on the
    // ground and not one below it.
    skim();
    Vec2 place = blade->position();
    auto& points = trail->points; // the last point is the blade itself
    // The last but one point is the newest fixed one. Once the blade is more than 2 pixels away
    // from it, the old last point stays behind as fixed and a new one follows the blade.
    if (points[points.size() - 2].distanceTo(place) > TRAIL_SPACING)
        points.push_back(place);
    else
        points.back() = place;
}

// A blade that is steered into the ground slides along it.
void SwordWeapon::skim() {
    Vec2 place = blade->globalPosition();
    // Y grows downward, so a larger y lies deeper and the blade is lifted back to this height.
    double lowest = Utils::getKolvPosition(teamId).y - LEAST_HEIGHT;
    if (place.y <= lowest) return;
    blade->setGlobalPosition({place.x, float(lowest)});
    // The tip may point sideways at most, never down. An angle of 2 radians becomes PI / 2, and
    // the blade goes on horizontally.
    blade->setGlobalRotation(clamp(wrapAngle(blade->globalRotation()), -PI / 2, PI / 2));
}

// ---- the way back ----

void SwordWeapon::turnBack() {
    // The owner's extension and remaining damage go along, so that all peers turn at the same
    // length and get the same cooldown from sheathe.
    showToAll(remote(this, &SwordWeapon::retract, bladeExtension, remainingPierceDamage));
}
// Calls the blade back. On other peers it may still be on its way out. It first flies on to the place where
// it should turn back, so that short stabs are visible there, too.
void SwordWeapon::retract(double extension, int budget) {
    // A call that comes twice or after the turn has no effect.
    if (!extending) return;
    calledBack = true;
    maxExtension = std::min(extension, range());
    remainingPierceDamage = budget;
    // If the owner turned at 80 pixels, a blade at 65 here flies on for 15 more, while one at 90
    // turns at once. On the owner itself the two lengths are equal, so it turns immediately.
    if (bladeExtension >= maxExtension) beginWayHome();
}
void SwordWeapon::beginWayHome() {
    extending = false;
    retracting = true;
    // Waiting times left from the way out must not carry over into the way back.
    piercedMonsters.clear();
    bombTip->hide();
    moveParticles->setEmitting(false);
    moveSound->setPitch(0.2);
    if (maxExtension >= range()) sound("EndOfRopeSound")->startSound();
    sound("RetractingSound")->startSound();
}

// Moves the blade back along its trail. Its tip still points outward.
void SwordWeapon::comeHome(double dt) {
    double way = dt * real(".sword.retractspeed") * real(".sword.stabspeed");
    bladeExtension -= way;
    auto& points = trail->points;
    // One step may pass several points. With 5 pixels to go and points 2 pixels apart, two points
    // are removed and the blade moves 1 pixel toward the third. The first point is never removed.
    while (way > 0 && points.size() > 2) {
        Vec2 goal = points[points.size() - 2], step = goal - blade->position();
        // The step leads homeward, so the tip has to point the opposite way: a step straight down
        // has the angle PI / 2 and gives rotation 0, tip up.
        if (step.length() > 0) blade->setRotation(step.angle() - PI / 2);
        blade->setPosition(blade->position().moveToward(goal, way));
        way -= step.length();
        if (way >= 0) points.pop_back();
    }
    points.back() = blade->position();
    // The length and the trail can run out at different times, for example after sliding along the
    // ground, so whichever ends first brings the blade home.
    if (points.size() <= 2 || bladeExtension <= 0) sheathe();
}

// Ends a stab and starts the cooldown, which is half as long after a short stab that hit nothing.
void SwordWeapon::sheathe() {
    retracting = false;
    bladeExtension = 0;
    double whole = real(".sword.stabcooldown"),
           used = 1 - remainingPierceDamage / std::max(1.0, real(".sword.stabdamage"));
    // The larger share of range and damage used counts. With a full cooldown of 2 seconds, a stab
    // over 30% of the range that spent 60% of its damage gives 1 * (1 + 0.6) = 1.6 seconds.
    cooldown = maxCooldown = whole / 2 * (1 + clamp(std::max(maxExtension / range(), used), 0, 1));
    trail->points.clear();
    blade->setPosition(bladeBasePos);
    blade->setRotation(0);
    for (auto fin : {arrowLeft, arrowRight}) fin->hide();
    arrowShape->setOff(true);
    baseEffect->restart("retracted");
    sound("RetractingSound")->stopIfPlaying();
    sound("RetractedSound")->startSound();
    shake(60, 0.25);
}

void SwordWeapon::recharge(double dt) {
    if (!javelinShot) {
        sound("RechargeSound")
            ->setAdditionalPitch(3 * clamp(1 - cooldown / std::max(0.1, maxCooldown), 0, 1));
        sound("RechargeSound")->startIfNotPlaying();
    }
    cooldown -= dt;
    if (cooldown > 0) return;
    cooldown = 0;
    sound("RechargeSound")->stopIfPlaying();
    // The flag is read and cleared together, so the next cooldown counts as that of a stab unless
    // another throw sets it.
    bool thrown = std::exchange(javelinShot, false);
    // The weapon was stopped during the stab or the cooldown. stop left the resting to this place.
    if (!started) return rest();
    playBlade(thrown ? "on" : "charged");
    if (!thrown) sound("CooldownSound")->startSound();
}

// ---- the held trigger: stabs at once, or charges a throw ----

void SwordWeapon::charge(double dt) {
    bool held = fireValue > 0;
    if (!value(".sword.javelin")) {
        if (held && isMine()) showToAll(remote(this, &SwordWeapon::extend));
        return;
    }
    bool wasFull = javelinCharge >= javelinMaxCharge;
    if (held) {
        // The charge grows by a steady 0.24 a second up to about 0.27, then ever faster with its
        // cube, at 0.5 by 1.5 a second. Without the lower limit it could never leave 0. A full
        // charge takes about 1.6 seconds.
        javelinCharge += dt * 12 * std::max(0.02, std::pow(javelinCharge, 3));
        javelinCharge = std::min(javelinMaxCharge, javelinCharge);
        // Only the step in which the charge becomes full goes on, so the animation and the sound
        // start once.
        if (wasFull || javelinCharge < javelinMaxCharge) return;
        playBlade("charged");
        sound("JavelinReadySound")->startSound();
    } else if (wasFull && isMine())
        showToAll(remote(this, &SwordWeapon::throwJavelin, blade->globalPosition(), blade->globalRotation()));
    else
        javelinCharge = std::max(0.0, javelinCharge - dt);
}

// Each peer builds its own javelin from the place and angle that the owner sent, as its own blade
// may stand slightly elsewhere.
void SwordWeapon::throwJavelin(Vec2 place, double angle) {
    auto javelin = makeScene<JavelinBlade>("content/weapons/sword/JavelinBlade");
    javelin->teamId = teamId;
    javelin->sword = this;
    javelin->setPosition(place);
    javelin->setRotation(angle);
    javelin->remainingPierceDamage = real(".sword.stabdamage");
    javelin->setCollisionShapes(*bladeShape, *arrowShape, arrowHead > 0);
    if (arrowHead > 0) javelin->takeParts({arrowLeft, arrowRight});
    javelin->takeParts({bladeSprite, moveParticles});
    if (int bomb = int(real(".sword.stabexplosive")); bomb > 0) {
        bombTip->setFrame(bomb - 1);
        javelin->addBomb(as<Sprite>(copyOf(bombTip)));
    }
    Battlefield::add(javelin);

    javelinCharge = 0;
    // This marks the short rest as one after a throw: the gauge stays empty, and recharge plays no
    // sounds for it.
    javelinShot = true;
    cooldown = maxCooldown = REST_AFTER_THROW_SECONDS;
    baseEffect->restart("retracted");
    playBlade("init");
    sound("JavelinFireSound")->startSound();
    shake(60, 0.25);
}
