#include "content/monster/DirectProjectile.h"
#include "content/kolv/Kolv.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "stages/level/Level.h"
#include "systems/Const.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(DirectProjectile, c) { c.field("reflectable", &DirectProjectile::reflectable); }

namespace {
constexpr double PAINTED_TOWARD = PI / 4; // the lower right
constexpr double NEAR = 2;
} // namespace

void DirectProjectile::onBuilt() {
    sprite = child<AnimatedSprite>();
    sprite->finished.connect(this, &DirectProjectile::animationEnded);
    areaEntered.connect(this, &DirectProjectile::touch);
}
void DirectProjectile::onReady() {
    speed *= Data->ofOr(teamId, ".monstermodifiers.projectilespeed", 1.0).real();
    join(teamId + "-projectile");
    sprite->play("flying");
    Style->init(this);
}

void DirectProjectile::physicsStep(double dt) {
    if (!flying || GameWorld->paused) return;
    Vec2 way = target - position();
    setRotation(way.angle() - PAINTED_TOWARD);
    setPosition(position().moveToward(target, dt * speed));
    if (way.length() < NEAR) arrive();
}

void DirectProjectile::arrive() {
    Kolv* kolv = Level->getKolv(teamId);
    if (!kolv || !isOnLayer(Const::LAYER_MONSTER_PROJECTILES)) { // thrown back, and nobody was there
        flying = false;
        return free();
    }
    InputSystem->shake(std::min(100, damage), 0.2, 10, position());
    kolv->requestProjectileDamage(damage, position(), this);
}

// ---- what the Kolv answers ----

void DirectProjectile::kolvAcceptsDamage() {
    if (!flying) return;
    child<SoundPlayer>("ImpactSound")->play();
    deactivate();
}
void DirectProjectile::kolvReflectsDamage(double returnedDamage, double returnedSpeed, double damageModifier, double) {
    child<SoundPlayer>("ShieldedSound")->play();
    if (returnedDamage > 0) return deactivate();
    speed *= returnedSpeed;
    damage = int(damage * damageModifier);
    target = origin + (origin - position());
    setToDamageMonsters();
}

void DirectProjectile::setToDamageMonsters() {
    setLayers(0);
    setMask(layerBit(Const::LAYER_WEAPONS));
    setDetects(true);
    quit("projectile");
    quit(teamId + "-projectile");
}
void DirectProjectile::touch(Area* area) {
    auto monster = as<Hittable>(area);
    if (!flying || !monster || !area->isIn("monster")) return;
    if (Network->is_server()) monster->hit(damageSource, damage, 1);
    kolvAcceptsDamage();
}

void DirectProjectile::deactivate() {
    flying = false;
    setDetects(false);
    setLayers(0);
    sprite->play("hit");
}
void DirectProjectile::animationEnded() {
    if (sprite->animation() == "hit") free();
}
