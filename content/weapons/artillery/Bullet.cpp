/*
 * Flies a machine gun's shot, and turns it into a seeking rocket when the team has that upgrade.
 * On entering the world the shot seeds its random numbers and borrows a smoke trail; then fire()
 * sets its velocity, and the physics steps move it on until it touches something. The touch ends
 * the flight and deals damage, directly for a bullet and through a separate explosion for a
 * rocket. The node stays without its sprites until its sound is over, and gives the trail back
 * when it leaves.
 */
#include "content/weapons/artillery/Bullet.h"
#include "content/kolv/Kolv.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/artillery/BulletImpactExplosive.h"
#include "content/weapons/artillery/BulletSmoke.h"
#include "content/weapons/artillery/RayCastGuide.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(Bullet, c) {}

namespace {
const std::string FOLDER = "content/weapons/artillery/";
constexpr double DELETE_ABOVE_SQRT_DISTANCE = 670 * 670; // squared pixels from its Kolv
constexpr double SMOKE_SPACING = 15, STUN_PER_DAMAGE = 0.16;
constexpr size_t ROCKET_TRAIL_POINTS = 20;
constexpr double WOBBLE_RADIANS = 0.04, TURN_RATE = 20;
constexpr double TWO_GUNS_DECIBELS = -6;
} // namespace

double Bullet::strength(std::string_view key) const { return Data->real(teamId, key); }

void Bullet::onBuilt() {
    sprite = child<Sprite>("Sprite");
    flame = child<Sprite>("RocketEngine");
    sparks = child<Particles>("Sparks");
    areaEntered.connect(this, &Bullet::touch);
}

void Bullet::onEnter() {
    // The seed is read here, so it has to be set before the shot is added to the world.
    random.setSeed(uint64_t(s));
    smoke = BulletSmokeManager::get().getPooledBulletSmoke();
    smoke->begin(globalPosition());
    smoke->linger(0.5, 3.5);
    Style->init(this);
}
void Bullet::onLeave() {
    // The trail is held weakly and may be gone already, in which case there is nothing to return.
    // Clearing the pointer afterwards keeps it from being returned twice.
    if (auto pool = smoke ? as<BulletSmokeManager>(smoke->parent()) : nullptr)
        pool->returnBulletSmokeToPool(smoke);
    smoke = nullptr;
}

// ---- its flight ----

void Bullet::fire(double initialVelocity) {
    velocity = Vec2(0, -initialVelocity).rotated(rotation());
    // Until here the rotation is the aim, with 0 pointing up; from now on it is the angle of
    // flight. An aim of 0 gives the velocity (0, -v) and so a rotation of -90 degrees, which a
    // second call would mistake for an aim.
    setRotation(velocity.angle());
    if (Data->flag(teamId, ".artillery.machinegunhoming")) becomeRocket();
}

void Bullet::becomeRocket() {
    isHoming = true;
    trailLength = ROCKET_TRAIL_POINTS;
    sprite->setTexture(Texture::load(FOLDER + "rocket"));
    flame->show();
    sparks->setEmitting(true);
    guides = add(makeScene<RayCastGuide>(FOLDER + "RayCastGuide"));
}

void Bullet::physicsStep(double dt) {
    if (!isActive) return;
    if (isHoming) wobble();
    // The factor stretches only this step's move and isn't written into velocity, so the doubling
    // doesn't build up over a long turn.
    double faster = guides ? steer(dt) : 1;
    setPosition(position() + velocity * (dt * faster));
    setRotation(velocity.angle());
    if (smoke) smoke->follow(globalPosition(), SMOKE_SPACING, trailLength);
    Kolv* kolv = Level->getKolv(teamId);
    if (kolv && globalPosition().distanceSquaredTo(kolv->globalPosition()) > DELETE_ABOVE_SQRT_DISTANCE)
        free();
}

// The course and the flame draw from the same seeded generator, so the number and order of the
// draws must be equal on all peers. One draw more or less would change the course from the next
// step on.
void Bullet::wobble() {
    velocity = velocity.rotated(random.real(-WOBBLE_RADIANS, WOBBLE_RADIANS));
    flame->setRotation(random.real(-6, 6) * DEGREE);
    flame->setScale(Vec2(0.9, 1) * random.real(0.75, 1.55));
}
double Bullet::steer(double dt) {
    int way = guides->guide();
    // With a dt of 1/60 the blend is 20 / 60, so the velocity goes a third of the way towards its
    // copy turned by `way` radians.
    velocity = velocity.lerp(velocity.rotated(way), TURN_RATE * dt);
    return way == 0 ? 1 : 2;
}

// ---- end ----

void Bullet::touch(Area* area) {
    auto monster = foeOf(teamId, area);
    // A monster that foeOf rejects is flown through, while an area that is no monster stops the
    // shot.
    if (!isActive || (area->isIn("monster") && !monster)) return;
    auto sound = child<Sound>(monster && isHoming ? "ImpactExplosive" : "Impact");
    if (strength(".artillery.machinegunbarrels") > 1) sound->baseVolume = TWO_GUNS_DECIBELS;
    sound->soundDurationElapsed.connect(this, &Bullet::free);
    sound->startSound();
    if (monster && !isHoming) {
        double damage = strength(".artillery.machinegundamage");
        hitMonster(monster, "artillerymachinegun1", damage, damage * STUN_PER_DAMAGE);
    }
    leaveImpact();
    if (smoke) smoke->dissolve(0.9, Way::Out);
    // The node lives on until the sound ends, so this flag has to stop both its movement and
    // further hits.
    isActive = false;
    setDetects(false);
    sprite->hide();
    flame->hide();
    sparks->setEmitting(false);
}

void Bullet::leaveImpact() {
    Vec2 place = globalPosition() + Vec2::fromAngle(rotation()) * Program::current->random.real(-2, 2);
    if (isHoming) {
        auto blast = makeScene<BulletImpactExplosive>(FOLDER + "BulletImpactExplosive");
        blast->teamId = teamId;
        blast->damage = strength(".artillery.machinegundamage");
        // The explosion's hits are passed on through this shot's own signal, so the shot has to
        // outlive the steps that the explosion waits.
        blast->hitMonster.connect(this, std::ref(hitMonster));
        blast->setPosition(place);
        blast->setRotation(rotation());
        return Battlefield::addNextFrame(blast);
    }
    auto impact = makeScene<Node2D>(FOLDER + "effects/BulletImpact");
    impact->setPosition(place);
    impact->setRotation(rotation());
    Battlefield::addEffect(impact);
}
