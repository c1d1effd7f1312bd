/*
 * Sends a delivered piece down the drain: it is drawn beneath, aimed at the fixed shrink point and
 * shrunk there, while showIntake() adds the splash.
 */
#include "content/kolv/kolv3/Shredder3.h"
#include "content/drop/Drop.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(Shredder3, c) {}

void Shredder3::processDrop(Drop& drop) {
    constexpr int UNDERWATER_DRAW_ORDER = -10;
    if (drop.dropSprite) drop.dropSprite->setDrawOrder(UNDERWATER_DRAW_ORDER);
    drop.dropTargetRef = nullptr;
    drop.dropTargetPosition = child<Node2D>("ShrinkPosition")->globalPosition();
    drop.shrink(team());
}
void Shredder3::showIntake() { child<AnimatedSprite>("Splash")->restart(); }
