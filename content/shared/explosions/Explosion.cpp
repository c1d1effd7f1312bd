/*
 * Plays an explosion's picture, sound and shake, and reaches foes through an area that detects
 * only during the hot frames. Picture and sound end independently; each lowers `partsLeft`, and
 * `frame` frees the explosion when none is left.
 */
#include "content/shared/explosions/Explosion.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(Explosion, c) {
    c.field("damage", &Explosion::damage)
        .field("stun", &Explosion::stun)
        .field("damageSource", &Explosion::damageSource);
}

namespace {
constexpr int FIRST_HOT_FRAME = 1, FIRST_COLD_FRAME = 4; // only hot frames do damage
}

void Explosion::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    heat = child<Area>("DamageArea");
    heat->setDetects(false);
    heat->areaEntered.connect(this, [this](Area* area) {
        if (auto monster = foeOf(teamId, area)) reach(*monster);
    });
    sprite->frameShown.connect(this, &Explosion::burn);
    sprite->finished.connect(this, [this] {
        sprite->hide();
        --partsLeft;
    });
    child<Sound>("Sound")->soundDurationElapsed.connect(this, [this] { --partsLeft; });
}

void Explosion::onReady() {
    // A stun of -1 means that none was set: a damage of 50 then stuns with 5.
    if (stun == -1) stun = damage * 0.1;
    Style->init(this);
    sprite->restart();
    child<Sound>("Sound")->startSound();
    InputSystem->shake(10 + damage, 0.35, 16, globalPosition());
}
// Needs `heat`, so it can be called only after `onBuilt`.
void Explosion::setRadius(double radius) { heat->child<Shape>()->setCircle(radius); }
// Detects during frames 1 to 3 and is off before and after them.
void Explosion::burn(int frame) { heat->setDetects(frame >= FIRST_HOT_FRAME && frame < FIRST_COLD_FRAME); }
void Explosion::frame(double) {
    if (partsLeft <= 0) free();
}
