/*
 * Two followed values drive this element: the team's maximum sets the slots, and the player's
 * charge sets how far the miner is filled. Both paths end in updateRectPosition, which works
 * everything out afresh, so the values may come in either order.
 */
#include "content/gadgets/suitblaster/SuitBlasterHud.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "systems/audio/Sound.h"

REGISTER(SuitBlasterHud, c) {}

namespace {
constexpr double WIDTH = 8, TOP = 3, LEFT = 5; // of the little miner
constexpr int MARK_COUNT = 5, MARK_DISTANCE = 3;
} // namespace

void SuitBlasterHud::onBuilt() {
    guy = child<Sprite>("GuySprite");
    backdrop = child<AnimatedSprite>("SpriteAnimated");
    slots = child<Node2D>("Slots");
}
void SuitBlasterHud::init() {
    Data->follow(this, teamId + ".suitblaster.maxcharge", &SuitBlasterHud::setMaxCharge);
    Data->follow(this, playerId + ".suitblaster.charge", &SuitBlasterHud::setCharge);
}

void SuitBlasterHud::setCharge(double now, double before) {
    // Rings when a whole number is reached: 0.9 to 1.1 does, 1.2 to 1.8 does not. A rise from 0
    // stays silent.
    if (before > 0 && std::floor(now) > std::floor(before)) child<Sound>("ReadySound")->startSound();
    updateRectPosition(now);
}
void SuitBlasterHud::setMaxCharge(double most) {
    maxCharge = most;
    int places = std::min(int(most), MARK_COUNT);
    for (int i = 1; i <= MARK_COUNT; ++i)
        slots->child<Node2D>("Slot" + std::to_string(i))->setVisible(i <= places);
    slots->setVisible(places > 1);
    // Centres the row under the miner: for two slots, x is floor(5 + (8 - 6 + 1) / 2) = 6.
    slots->setPosition({std::floor(LEFT + (WIDTH - places * MARK_DISTANCE + 1) / 2), slots->position().y});
    resize({elementSize.x, places > 1 ? 4.0 : 3.0});
    updateRectPosition(Data->ofOr(playerId, ".suitblaster.charge", 0).real());
}

void SuitBlasterHud::updateRectPosition(double val) {
    bool isFull = val >= maxCharge;
    // Only the fraction fills the miner: 1.5 of 3 charges gives 6 rows, and exactly 1 of 3 gives
    // none.
    double height = isFull ? GUY_HEIGHT : std::floor(GUY_HEIGHT * (val - std::floor(val)));
    guy->setTexture(Texture::load(isFull ? "content/gadgets/suitblaster/hud/suitblaster_ready"
                                         : "content/gadgets/suitblaster/hud/suitblaster_load"));
    guy->setVisible(height > 0);
    guy->regionSize = {WIDTH, height};
    // Cutting rows off the top and moving the sprite down by as many keeps the boots in place.
    guy->scroll = {0, GUY_HEIGHT - height};
    guy->setPosition({LEFT, TOP + GUY_HEIGHT - height});
    backdrop->play(isFull ? "ready" : "loading");
    for (int i = 1; i <= MARK_COUNT; ++i) slots->descendant<Node2D>(std::to_string(i))->setVisible(val >= i);
}
