/*
 * Gives each spark a random size, tint and pace, so that a shower of them doesn't look uniform.
 */
#include "content/tarrow/Spark.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/style/Style.h"

REGISTER(Spark, c) {}

void Spark::onReady() {
    Random& dice = Program::current->random;
    double size = dice.real(1, 2.5);
    auto sprite = child<AnimatedSprite>();
    sprite->setScale({size, size});
    sprite->setSelfTint(Style->getColor(Style->tarrowHighlight).lerp(Colour::WHITE, dice.real()));
    Style->init(sprite);
    sprite->setSpeed(dice.real(1, 4));
    // The animation's end is the spark's end, so a faster one also dies sooner.
    sprite->finished.connect(this, &Spark::free);
}
