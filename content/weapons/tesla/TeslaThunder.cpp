/*
 * Deals the damage of a strike in a circle and, if start gets any power, stays as an orb that
 * wears off. physicsStep counts two steps, hits once in the second and then either dies or calls
 * wearOff. strength rules the orb's life: it sets the radius, falls with time and dealt damage,
 * and rises through strengthen. The pictures belong to the battlefield, so frame moves them along
 * and onLeave ends them.
 */
#include "content/weapons/tesla/TeslaThunder.h"
#include "content/monster/Monster.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/tesla/Tesla.h"
#include "content/weapons/tesla/TeslaPolarFx.h"
#include "content/weapons/tesla/arc/TeslaArc.h"
#include "engine/math/Easing.h"
#include "engine/physics/Shape.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"

REGISTER(TeslaThunder, c) {}

namespace {
constexpr double STUN_PER_DAMAGE = 0.035, STUN_SECONDS = 0.5;
constexpr double MOST_STRENGTH = 100, MOST_RADIUS = 100, LEAST_RADIUS = 10;
constexpr double VISIBLE_DAMAGE = 2; // an orb that has recently done more damage shows lightning
// Orbs fade faster if the next wave is farther off than this.
constexpr double FULL_STRENGTH_BEFORE_WAVE_SECONDS = 10;
constexpr double SCALE_PER_PIXEL = 0.1; // scale of the pictures for each pixel of the orb's radius
Random& dice() { return Program::current->random; }
} // namespace

// A key without a value counts as 0, which the callers treat as an upgrade that isn't there.
double TeslaThunder::value(std::string_view key) const { return Data->ofOr(teamId, key, 0).real(); }

void TeslaThunder::onBuilt() {
    area = child<Area>("Area2D"), circle = area->child<Shape>("Collision");
    vfx = child<Node2D>("VFX");
    inner = vfx->child<Node2D>("EffectInner"), outer = vfx->child<Node2D>("EffectOuter");
    arcs = vfx->child<TeslaArc>("ArcGroup"), rays = vfx->child<TeslaArc>("ArcGroup2");
}
void TeslaThunder::onEnter() { join(teamId + "-tesla-thunder"); }
void TeslaThunder::onLeave() {
    // The pictures outlive the orb for a moment, to shrink and let their last particles fade.
    for (auto picture : {field, background})
        if (picture) picture->end();
    if (particles) particles->child<TeslaOrbParticleEnd>()->end();
}

void TeslaThunder::start(double damage, double size, double power) {
    initialDamage = damage, baseRadius = size, strength = std::min(power, MOST_STRENGTH);
    setRadius(size);
    // Without power this is a single strike that dies in its second step.
    persistent = strength > 0;
    if (persistent) becomeOrb();
}

void TeslaThunder::becomeOrb() {
    orbDamage = value(".tesla.orbdamage");
    // Orbs with different numbers get different noise, so their trails don't move alike.
    noise.seed = uint64_t(number);
    particles = makeScene<Particles>("content/weapons/tesla/TeslaOrbParticle");
    field = makeScene<TeslaPolarFx>("content/weapons/tesla/TeslaPolarFx");
    background = makeScene<TeslaPolarFx>("content/weapons/tesla/TeslaPolarBackgroundFx");
    Battlefield::addEffect(particles.get()), Battlefield::addEffect(field.get()),
        Battlefield::add(background.get());
    for (Node2D* picture : std::initializer_list<Node2D*>{particles.get(), field.get(), background.get()})
        picture->setPosition(globalPosition());
    // Sets the size before the first frame does: a radius of 50 gives 5.
    for (auto& picture : {field, background}) picture->setSize(radius * SCALE_PER_PIXEL);
    child<Sound>("OrbLoop")->startSound();
    int sound = int(value(".tesla.persistancesound"));
    if (sound >= 1 && sound <= 3) child<Sound>("OrbOnStart" + std::to_string(sound))->startSound();
}

// Keeps the number and the shape used for detection equal; a radius set elsewhere would make the
// pictures differ from the hits.
void TeslaThunder::setRadius(double size) { circle->setCircle(radius = size); }

void TeslaThunder::die() {
    // Several paths lead here, and a second call must not play the end sound again.
    if (isDying()) return;
    if (persistent && value(".tesla.persistancesound") > 0) {
        auto sound = makeScene<Node2D>("content/weapons/tesla/sounds/TeslaOrbLoopEnd");
        sound->setPosition(position());
        Battlefield::add(sound);
    }
    setStepping(false), setFraming(false);
    free();
}

// ---- hits ----

std::vector<Hittable*> TeslaThunder::within() const {
    std::vector<Hittable*> found;
    for (Area* each : area->areas())
        if (auto monster = foeOf(teamId, each)) found.push_back(monster);
    return found;
}

// Hits all monsters in the circle. This runs in the second step, when the area has detected them.
void TeslaThunder::dealInitialDamage() {
    // True for a strike that leaves no orb although the weapon can make them. Its damage is then
    // counted under another name.
    bool leavesNone = !persistent && value(".tesla.persistance") > 0;
    auto monsters = within();
    for (auto monster : monsters) {
        showHit(monster);
        hitMonster(monster, leavesNone ? "teslaquickshot" : "tesla", initialDamage, 0);
        // Only the server stuns. A damage of 100 gives a stun of 3.5 for half a second.
        if (auto known = as<Monster>(monster); known && Network->isServer())
            known->sustainStun(initialDamage * STUN_PER_DAMAGE, STUN_SECONDS);
    }
    if (monsters.empty()) return;
    auto sound = makeScene<Node2D>("content/weapons/tesla/sounds/TeslaHitSound");
    sound->setPosition(position());
    Battlefield::add(sound);
}

std::vector<Hittable*> TeslaThunder::getMonstersToDamage() const {
    if (!persistent) return {};
    auto monsters = within();
    // Drops dead and invulnerable monsters, as they would take a share of the damage away from the
    // others. Targets that aren't a Monster stay in.
    std::erase_if(monsters, [](Hittable* monster) {
        auto known = as<Monster>(monster);
        return known && (!known->alive() || known->invulnerable);
    });
    return monsters;
}

void TeslaThunder::damageMonsters(const std::vector<Hittable*>& monsters, double dt, double stunStrength) {
    for (auto monster : monsters) {
        // The orb's damage is split evenly. At 60 a second and a step of 1/60, three monsters take
        // a third each, and the orb wears off by the same total as with one. An empty list never
        // gets to the division.
        double damage = dt * orbDamage / double(monsters.size());
        hitMonster(monster, "teslaorbs", damage, stunStrength);
        showHit(monster);
        accumulatedDamageToReduceStrength += damage;
    }
}

void TeslaThunder::showHit(Hittable* monster) {
    // Many hits can arrive in one step, so this timer lets one of them show an arc and then waits
    // 0.15 to 0.23 seconds. The sound below has a slower timer of its own.
    if (untilArc <= 0) {
        untilArc = dice().real(0.15, 0.23);
        // Brightens the pictures briefly; frame takes 3 a second away, so this lasts a twentieth
        // of a second.
        tickPower += 0.15;
        Vec2 place = monster->getCenter() + Vec2::fromAngle(dice().real(0, TAU)) * dice().real(1, 9);
        for (auto arc : {arcs, rays}) {
            arc->target = place;
            arc->forceCreateArc();
        }
        auto sparks = makeScene<Node2D>("content/weapons/tesla/OrbImpactSparks");
        sparks->setPosition(place);
        Battlefield::addEffect(sparks);
    }
    if (untilTick <= 0) {
        untilTick = dice().real(0.3, 0.65);
        tickPower += 0.3;
        child<Sound>("OrbDamageTick")->startSound();
    }
}

// ---- an orb's life ----

void TeslaThunder::strengthen(double amount, Vec2 place) {
    // Two tweens would both write strength. The new one starts from the value reached so far.
    if (strengthening) strengthening->kill();
    // The share is the new part of the whole: 10 added to 30 moves the orb a quarter of the way to
    // the new place. It uses the sum before the cap, and the 0.01 prevents a division by zero.
    double goal = std::min(MOST_STRENGTH, strength + amount),
           share = amount / std::max(0.01, strength + amount);
    tween().to(this, "position", position().lerp(place, share), 0.2).ease(Easing::Quint, Way::Out).onSteps();
    tween().feed(energyFieldPower, 1, 0.2, [this](double power) { energyFieldPower = power; });
    strengthening = &tween()
                         .feed(strength, goal, 0.4, [this](double now) { strength = now; })
                         .ease(Easing::Quint, Way::Out)
                         .onSteps();
}

void TeslaThunder::physicsStep(double dt) {
    // An orb doesn't outlast its weapon.
    if (!weapon) return die();
    untilArc -= dt, untilTick -= dt;
    // The check for 2 stops the count there, so the first hit happens once.
    if (steps < 2 && ++steps == 2 && initialDamage > 0) dealInitialDamage();
    if (persistent)
        wearOff(dt);
    else if (steps == 2)
        die();
}

void TeslaThunder::wearOff(double dt) {
    bool grows = strengthening && strengthening->isRunning(),
         works = accumulatedDamageToReduceStrength > VISIBLE_DAMAGE;
    vfx->setVisible(works || grows);
    // Loses more the stronger it is and the more it hits: a strength of 50 without hits falls by 3
    // a second, with 10 of recent damage by 6. While it grows the tween sets the value, so nothing
    // is taken off here.
    if (!grows) strength -= dt * (0.5 + 0.05 * strength + 0.3 * accumulatedDamageToReduceStrength);
    // Makes this a measure of recent damage. A steady 20 a second settles near 4, which is above
    // VISIBLE_DAMAGE.
    accumulatedDamageToReduceStrength *= 1 - 5 * dt;
    if (!Data->ofOr(teamId, ".monsters.wavepresent", false))
        strength -=
            std::sqrt(std::max(0.0, value(".monsters.wavecooldown") - FULL_STRENGTH_BEFORE_WAVE_SECONDS)) *
            dt;
    if (strength <= 0) return die();
    // The radius grows more slowly than the strength. With a base of 20, a strength of PI gives 30
    // and 100 gives about 90; near 0 it approaches 10.
    setRadius(std::min(MOST_RADIUS, std::pow(strength / PI, 0.4) * baseRadius + LEAST_RADIUS));
    if (!particles) return;
    particles->setEmitting(works);
    particles->settings.own().radius = radius - 6;
    int amount = int(std::round(1.2 * radius));
    // Leaves the emitter alone until the radius has changed by about 5 pixels.
    if (std::abs(amount - particles->amount) > 5) particles->amount = amount;
}

void TeslaThunder::frame(double dt) {
    if (!persistent || !field || !background) return;
    lived += dt;
    energyFieldPower *= 1 - atRate(6, dt);
    tickPower = std::max(0.0, tickPower - 3 * dt);
    for (auto& picture : {field, background}) {
        picture->setPosition(globalPosition());
        // Rests at 0.93, rises to 1.1 right after a strengthening, and hits add their flicker on
        // top.
        picture->setPower(lerp(0.93, 1.1, energyFieldPower) + tickPower);
        picture->setSize(radius * SCALE_PER_PIXEL);
        // Turns in jumps of a fifth of a turn, one about every 1.26 seconds.
        picture->setRotation(snapped(std::fmod(lived, TAU), TAU / 5));
    }
    if (particles) {
        double bright = 1 + energyFieldPower;
        particles->setPosition(globalPosition());
        particles->setSelfTint({bright, bright, bright});
    }
    // The rest moves lightning inside vfx, which wearOff hides while the orb is idle.
    if (!vfx->isVisible()) return;
    // The inner trail is faster and stays within 0.645 of the radius, the outer within 0.86. Both
    // have to move before the arc between them is placed.
    lead(inner, dt, 0.9, 0.75 * 0.86 * radius), lead(outer, dt, 0.4, 0.86 * radius);
    arcs->setGlobalPosition(inner->child<Node2D>()->globalPosition());
    arcs->target = outer->child<Node2D>()->globalPosition();
    rays->setPosition({});
    // The rays run from the middle to a new random point on the edge in each frame.
    rays->target = globalPosition() + Vec2::fromAngle(dice().real(0, TAU)) * radius;
    for (auto arc : {arcs, rays}) {
        arc->forkSpawnArea = Vec2(0.2, 0.2) * radius;
        arc->extraPower = 0.3 * energyFieldPower + 1;
    }
}

// Lets a trail of lightning wander inside the orb.
void TeslaThunder::lead(Node2D* ring, double dt, double share, double reach) {
    // Each share reads its own row of the noise, 90 and 40 here, so the two rings turn
    // independently.
    double wind = noise.at(lived, share * 100);
    ring->setRotation(wrapAngle(ring->rotation() + wind * 25 * share * dt));
    auto trail = ring->child<ArcGroupFollow>();
    // A radius of 55 lies halfway and gives an interval of 10 and a threshold of 8.
    trail->interval = remap(radius, 10, 100, 6, 14);
    trail->lengthBasedSpawnThreshold = int(remap(radius, 10, 100, 6, 10));
    trail->extraPower = 0.5 * energyFieldPower + 1;
    // Moves the trail along the ring's own axis; together with the ring's rotation this makes it
    // wander over the area.
    trail->setPosition({noise.at(lived * 1.3, share * 200) * reach, 0});
}
