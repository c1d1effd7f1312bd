/*
 * Lets a radius grow with each physics step and derives the ring's picture, the dust and the
 * circles that find foes from it. setup must run before the node is ready, because onReady frees
 * both areas of a wave that affects no enemies. Damage is only announced through hitMonster, so a
 * listener has to deal it; the stun is put on the monster here, by the server.
 */
#include "content/gadgets/shockwave/Shockwave.h"
#include "content/kolv/Kolv.h"
#include "content/monster/Monster.h"
#include "engine/physics/Shape.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Shockwave, c) {}

namespace {
constexpr double FRONT_WIDTH = 20, DUST_HEIGHT = 10;
}

void Shockwave::setup(int newTier, double newSpeed, bool affects, double damage, double stunStrength,
                      double stunDuration, double size) {
    tier = newTier, speed = newSpeed, affectEnemies = affects;
    hitDamage = damage, hitStunStrength = stunStrength, hitStunDuration = stunDuration;
    maxSize = size;
}

void Shockwave::onBuilt() {
    vis = child<Sprite>("vis");
    outer = child<Area>("OuterArea");
    inner = child<Area>("InnerArea");
    dustLeft = child<Particles>("DustLeft");
    dustRight = child<Particles>("DustRight");
}
void Shockwave::onReady() {
    Style->init(this);
    vis->ownMaterial();
    vis->setScale({});
    if (affectEnemies) return;
    outer->free();
    inner->free();
}

void Shockwave::physicsStep(double dt) {
    progress += dt * speed;
    // Leaving here also keeps progress / maxSize below 1, so the base of the power in spread stays
    // positive.
    if (progress >= maxSize) return free();
    spread();
    raiseDust();
    if (affectEnemies) strike();
}

void Shockwave::spread() {
    // The picture becomes as wide as the ring's diameter: one 200 wide gets the scale 0.5 at a
    // radius of 50.
    vis->setScale(Vec2::ONE * (2 * progress / vis->size().x));
    Material& look = vis->ownMaterial();
    look.set("radius", progress);
    look.set("floorHeight", double(globalPosition().y));
    double brightest = 1 + tier; // the higher its tier, the longer the ring stays bright
    // Halfway out, tier 0 gives 0.5, tier 1 about 0.71 and tier 3 about 0.84.
    look.set("strength", std::pow(1 - progress / maxSize, 1 / brightest));
}

// Moves the dust to where the ring meets the ground on both sides.
void Shockwave::raiseDust() {
    Kolv* kolv = Level->getKolv(teamId);
    double height = std::fabs(position().y) - DUST_HEIGHT;
    if (!kolv || progress <= height) return;
    // Pythagoras: with the centre 30 above the dust and a radius of 50, the dust lies 40 to each
    // side. A smaller ring doesn't reach the ground yet.
    double far = std::sqrt(progress * progress - height * height);
    for (auto [dust, side] : {std::pair{dustLeft, -1}, {dustRight, 1}}) {
        if (!dust->isEmitting()) dust->restart();
        dust->setGlobalPosition(kolv->globalPosition() + Vec2(side * far, -DUST_HEIGHT));
    }
}

void Shockwave::strike() {
    outer->child<Shape>()->setCircle(std::max(1.0, progress));
    // The inner circle trails the outer one by the width of the front, so foes it already contains
    // are skipped.
    inner->child<Shape>()->setCircle(std::max(1.0, progress - FRONT_WIDTH));
    for (Area* area : outer->areas()) {
        auto monster = foeOf(teamId, area);
        if (!monster || inner->contains(area) || std::ranges::count(handledMonsters, area->id())) continue;
        auto known = as<Monster>(area);
        // The front touches a foe during several steps; the remembered id keeps it from being hit
        // again.
        handledMonsters.push_back(area->id());
        child<Sound>(tier == 0   ? "DealDamageSound"
                     : tier == 1 ? "DealDamageSound1"
                                 : "DealDamageSound2")
            ->startSound();
        // The stun in the signal is 0, as it is applied separately below. A foe that isn't a
        // Monster takes damage but no stun.
        if (hitDamage > 0) hitMonster(monster, "shockwave", hitDamage, 0, true);
        if (known && Network->isServer() && hitStunDuration > 0 && hitStunStrength > 0)
            known->sustainStun(hitStunStrength, hitStunDuration);
    }
}
