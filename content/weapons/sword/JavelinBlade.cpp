/*
 * Moves a thrown blade forward, lets it hurt a foe once, and ends it when its strength, its
 * distance or its life timer runs out. A physics step first works out the halt left by the last
 * hit, then moves, then pierces the foes in the hit area. pierce() takes the damage out of
 * remainingPierceDamage and either starts the next halt or calls breakIn(), which leaves a
 * separate node behind to show the pieces. Team and strength must be set before the first step.
 */
#include "content/weapons/sword/JavelinBlade.h"
#include "content/kolv/kolv2/SwordBombExplosion.h"
#include "content/monster/Monster.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Timer.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(JavelinBlade, c) {}
REGISTER(JavelinPieces, c) {}

namespace {
constexpr double DELETE_AFTER_X_DISTANCE = 750; // pixels
constexpr double HALT_BRIGHTNESS = 10, LONGEST_HALT_SHARE = 0.5;
} // namespace

double JavelinBlade::real(std::string_view key) const { return Data->ofOr(teamId, key, 0).real(); }

void JavelinBlade::onBuilt() {
    hitArea = child<Area>("HitArea");
    hitTimer = child<Timer>("HitTimer");
    child<Timer>("LifeTimer")->timeout.connect(this, [this] { free(); });
}
void JavelinBlade::onReady() {
    // The distance limit in physicsStep() counts from here, so the blade must be in its place
    // before it becomes ready.
    startPosition = globalPosition();
    Style->init(this);
}

void JavelinBlade::setCollisionShapes(const Shape& bladeCollisionShape, const Shape& arrowHead,
                                      bool hasArrowHead) {
    auto take = [this](std::string_view name, const Shape& from) {
        auto shape = hitArea->child<Shape>(name);
        shape->setSharedForm(from.sharedForm());
        shape->setPosition(from.position());
    };
    take("BladeCollisionShape", bladeCollisionShape);
    take("ArrowHead", arrowHead);
    // The head's shape is taken over in either case; switching it off is what keeps a blade
    // without a head from hitting with it.
    hitArea->child<Shape>("ArrowHead")->setOff(!hasArrowHead);
}
void JavelinBlade::takeParts(std::initializer_list<const Node2D*> parts) {
    for (auto part : parts) {
        auto copy = as<Node2D>(copyOf(part));
        // The originals may be idle or hidden at the moment of the throw, so the copies are
        // switched on and shown here.
        if (auto particles = as<Particles>(copy)) particles->setEmitting(true);
        copy->show();
        add(copy);
    }
}
void JavelinBlade::addBomb(Sprite* sprite) {
    bomb = add(sprite);
    bomb->show();
}

void JavelinBlade::physicsStep(double dt) {
    // Falls from 1 right after a hit to 0. With a hitSlowdown of 0.125 the blade stands still
    // until this drops below 0.875, but stays bright until the timer ends.
    double halt = hitTimer->isStopped() ? 0 : hitTimer->timeLeft() / hitTimer->waitTime;
    if (halt <= 0) hitSlowdown = 0;
    setTint(halt > 0 ? Colour(HALT_BRIGHTNESS, HALT_BRIGHTNESS, HALT_BRIGHTNESS) : Colour());
    if (hitSlowdown <= 0 || halt < 1 - hitSlowdown)
        setPosition(position() + Vec2::UP.rotated(rotation()) *
                                     (dt * real(".sword.extendspeed") * real(".sword.stabspeed")));

    bool met = false;
    for (auto area : hitArea->areas()) {
        auto monster = foeOf(teamId, area);
        // Ids stay in this list for the blade's whole life, so a foe that remains in the hit area
        // isn't hit again in the next step.
        if (!monster || std::ranges::find(piercedMonsters, monster->monsterId()) != piercedMonsters.end())
            continue;
        met = true;
        pierce(monster);
        if (remainingPierceDamage <= 0) break;
    }
    if (met) child<Sound>("HitSound")->startSound();
    // Only the horizontal way counts; a blade that flies straight up doesn't reach this limit.
    if (std::fabs(globalPosition().x - startPosition.x) > DELETE_AFTER_X_DISTANCE) free();
}

void JavelinBlade::pierce(Hittable* monster) {
    // Hiding the bomb marks it as used, so it goes off at the first monster only.
    if (bomb && bomb->isVisible() && sword) {
        bomb->hide();
        SwordBombExplosion::at(bomb->globalPosition(), globalRotation(), *sword);
    }
    // Takes no more than the kill needs: with 100 left, a monster that needs 30 leaves 70, and one
    // that needs 200 takes all and breaks the blade.
    double damage = std::min(remainingPierceDamage, monster->deadlyDamage());
    piercedMonsters.push_back(monster->monsterId());
    remainingPierceDamage -= damage;
    if (sword) sword->hitMonster(monster, "swordstabshoot", damage, 5 * damage);
    if (remainingPierceDamage <= 0) return breakIn(monster);
    hitTimer->start();
    // Damage of 50 with a stabdamage of 200 gives 0.5 * 50 / 200 = 0.125. The lower limit of 1
    // prevents a division by zero.
    hitSlowdown = LONGEST_HALT_SHARE * damage / std::max(1.0, real(".sword.stabdamage"));
}

void JavelinBlade::breakIn(Hittable* monster) {
    if (auto host = as<Node>(monster)) {
        auto pieces = makeScene<JavelinPieces>("content/weapons/sword/JavelinPieces");
        // As children of the monster the pieces move along with it and outlast the blade. start()
        // must follow, because it sets a place in the world, which depends on the parent.
        host->add(pieces);
        pieces->start(hitArea->child<Shape>("BladeCollisionShape")->globalPosition(), globalRotation());
    }
    free();
}

void JavelinPieces::start(Vec2 pos, double rot) {
    setGlobalPosition(pos);
    setGlobalRotation(rot + PI / 2);
    show();
    Style->init(this);
    auto sprite = child<AnimatedSprite>("Sprite");
    sprite->finished.connect(this, [this] { free(); });
    sprite->restart("disintegrate");
    child<Sound>("HitSound")->startSound();
}
