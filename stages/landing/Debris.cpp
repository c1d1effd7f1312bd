/*
 * Throws a piece with a random look and push, then fades it until its timer frees it.
 */
#include "stages/landing/Debris.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Program.h"
#include "engine/scene/Timer.h"
#include "systems/style/Style.h"

REGISTER(Debris, c) {}

void Debris::onReady() {
    sprite = child<Sprite>("Sprite");
    deathTimer = child<Timer>("DeathTimer");
    Style->init(sprite);
    Random& dice = Program::current->random;
    sprite->setFrame(dice.whole(0, sprite->grid.x - 1));
    double strength = dice.real(100, 500);
    // 1.8 radians are about 103 degrees, so a few pieces start slightly downwards.
    impulse((Vec2::UP * strength).rotated(dice.real(-1.8, 1.8)));
    deathTimer->timeout.connect(this, &Debris::free);
}

// Fades the piece out, slowly at first.
void Debris::physicsStep(double) {
    // Falls from 1 to 0; at 0.5 the opacity is still 0.75.
    double rest = deathTimer->timeLeft() / deathTimer->waitTime;
    sprite->setOpacity(1 - (1 - rest) * (1 - rest));
}
