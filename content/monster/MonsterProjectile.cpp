/*
 * Decides how a shot ends. `askKolv` offers the damage to the Kolv, which answers by calling back:
 * accepting makes the shot burst, while reflecting either bursts it or turns it round to hit
 * monsters. A burst stops all contact at once, plays "hit" and frees the node when that animation
 * ends. `flying` guards the way there, so that a shot takes effect once.
 */
#include "content/monster/MonsterProjectile.h"
#include "content/kolv/Kolv.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(MonsterProjectile, c) {
    c.field("reflectable", &MonsterProjectile::reflectable)
        .field("rotation_offset", &MonsterProjectile::rotationOffset);
}

namespace {
constexpr double SPAWN_TURN_RADIANS = 0.75 * PI, STUN = 1;
}

void MonsterProjectile::onBuilt() {
    sprite = child<AnimatedSprite>();
    sprite->finished.connect(this, &MonsterProjectile::animationEnded);
    sprite->looped.connect(this, &MonsterProjectile::animationEnded);
    areaEntered.connect(this, &MonsterProjectile::touch);
}
void MonsterProjectile::onReady() {
    // Multiplies the speed set before the node entered the tree; a speed assigned later misses
    // this factor.
    speed *= Data->ofOr(teamId, ".monstermodifiers.projectilespeed", 1.0).real();
    Style->init(this);
}
void MonsterProjectile::onLeave() {
    // An effect that was not placed has no parent to free it. After a hit `spawnOnFree` is already
    // null, so the placed effect survives the shot.
    if (spawnOnFree && !spawnOnFree->isInTree()) spawnOnFree->free();
}
void MonsterProjectile::play(std::string_view sound) const { child<Sound>(sound)->startSound(); }

// ---- arrival ----

// Before this function returns, the Kolv may call kolvAcceptsDamage or kolvReflectsDamage, which can end the
// shot.
bool MonsterProjectile::askKolv() {
    Kolv* kolv = Level->getKolv(teamId);
    // A reflected shot has left this layer, so it can't damage the Kolv that sent it back.
    if (!kolv || !isOnLayer(Const::LAYER_MONSTER_PROJECTILES)) return false;
    InputSystem->shake(std::min(100, damage), 0.2, 10, position());
    kolv->requestProjectileDamage(damage, position(), this);
    return true;
}

void MonsterProjectile::kolvAcceptsDamage() {
    if (!flying) return;
    play("ImpactSound");
    placeSpawn();
    deactivate();
}
void MonsterProjectile::kolvReflectsDamage(double returnedDamage, double returnedSpeed, double damageModifier,
                                           double) {
    play("ShieldedSound");
    // This way out skips `placeSpawn`, so the effect doesn't appear and is freed with the shot.
    if (returnedDamage > 0) return deactivate();
    speed *= returnedSpeed;
    // Fractions are cut off: 7 damage with a factor of 1.5 becomes 10.
    damage = int(damage * damageModifier);
    turnBack();
    setToDamageMonsters();
}

// Lets a reflected shot hit monsters. It also leaves the groups of shots, so that the end of the wave doesn't
// wait for it.
void MonsterProjectile::setToDamageMonsters() {
    setOnLayer(Const::LAYER_MONSTER_PROJECTILES, false);
    setMasksLayer(Const::LAYER_WEAPONS, true);
    setDetects(true);
    quit("projectile");
    quit(teamId + "-projectile");
}
void MonsterProjectile::touch(Area* area) {
    auto monster = foeOf(teamId, area);
    // A shot that touches two monsters in the same step hurts the first one only, as its burst
    // clears `flying`.
    if (!flying || !monster) return;
    hurt(*monster);
    kolvAcceptsDamage();
}
void MonsterProjectile::hurt(Hittable& monster) { monster.hit(damageSource, damage, STUN); }

// ---- end ----

void MonsterProjectile::placeSpawn() {
    Node2D* effect = spawnOnFree;
    spawnOnFree = nullptr;
    if (!effect) return;
    // With both rotations at 0, the effect is turned by 135 degrees.
    effect->setRotation(effect->rotation() + rotation() + SPAWN_TURN_RADIANS);
    effect->setPosition(position());
    // Either node can be freed before this runs, hence the weak references.
    parent()->later([place = Weak<Node>(parent()), effect = Weak<Node2D>(effect)] {
        if (place && effect) place->add(effect.get());
    });
}

void MonsterProjectile::deactivate() {
    flying = false;
    setDetects(false);
    setDetectable(false);
    later([this] {
        for (auto& each : children())
            if (auto shape = as<Shape>(each.get())) shape->setOff(true);
    });
    sprite->play(animationNamed("hit"));
}
void MonsterProjectile::animationEnded() {
    // Connected to `looped` as well as `finished`, so the shot also goes when "hit" is a looping
    // animation. The end of other animations is ignored.
    if (sprite->animation() == animationNamed("hit")) free();
}
