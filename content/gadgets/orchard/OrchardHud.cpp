/*
 * Turns values from Data into the orchard's picture in the HUD. Changes to the number of uses
 * resize the element and move the sapling, while growth and the player's buff time are stored and
 * both lead to fill(), which picks one of two sprites and cuts it to the right height. onBuilt()
 * has to fetch these sprites before init() runs, as init() ends with a call of fill().
 */
#include "content/gadgets/orchard/OrchardHud.h"
#include "engine/render/Sprite.h"

REGISTER(OrchardHud, c) {}

void OrchardHud::onBuilt() {
    plant = child<Node2D>("Plant");
    growing = plant->child<Sprite>("Growing");
    eating = plant->child<Sprite>("Eating");
}

void OrchardHud::init() {
    for (auto key : {".orchard.battleabilityuses", ".orchard.overchargeabilityuses"})
        Data->follow(this, teamId + key, &OrchardHud::layOut);
    for (auto key : {".orchard.remainingbattleuses", ".orchard.overcharged"})
        Data->follow(this, teamId + key, &OrchardHud::showUses);
    Data->follow(this, teamId + ".orchard.currentgrowth", &OrchardHud::showGrowth);
    Data->follow(this, playerId + ".orchard.remainingbuffduration", &OrchardHud::showBuff);
    fill();
}

// The element is three cells high for the sapling, and one more for each use of the ability.
void OrchardHud::layOut() {
    // With one use and one more from an overcharge there are 2 slots: the sapling moves down by
    // two cells and the element is 5 cells high.
    int slots = of(".orchard.battleabilityuses") + of(".orchard.overchargeabilityuses");
    for (int i = 1; i <= 2; ++i) child<Node2D>("Slot" + std::to_string(i))->setVisible(i <= slots);
    plant->setPosition({plant->position().x, 2 + slots * HudGrid::CELL_SIZE});
    resize({elementSize.x, 3.0 + slots});
}
void OrchardHud::showUses() {
    int left = of(".orchard.remainingbattleuses");
    for (int i = 1; i <= 2; ++i) descendant<Node2D>("Charge" + std::to_string(i))->setVisible(i <= left);
    descendant<Node2D>("Blocked")->setVisible(!Data->ofOr(teamId, ".orchard.overcharged", false));
}

void OrchardHud::showGrowth(double now) {
    growth = now;
    fill();
}
void OrchardHud::showBuff(double left) {
    // A rise means a new fruit, whose full time becomes the measure: after a rise to 60, 45
    // seconds left give a share of 0.75. It also keeps the divisor in fill() above zero during an
    // effect.
    if (left > buffDuration) maxBuffDuration = left;
    buffDuration = left;
    fill();
}
// Shows the lower part of the sapling, up to the present share of growth or of the effect.
void OrchardHud::fill() {
    bool isBuffed = buffDuration > 0;
    growing->setVisible(!isBuffed), eating->setVisible(isBuffed);
    plant->child<Node2D>("Ripe")->setVisible(!isBuffed && growth >= 1);
    Sprite* shown = isBuffed ? eating : growing;
    double share = isBuffed ? buffDuration / maxBuffDuration : growth;
    Vec2 all(shown->texture()->size());
    double height = std::round(all.y * clamp(share, 0, 1));
    // The hidden upper part is skipped in the texture and the sprite moves down by as much, so the
    // rest stays in place. Of 14 rows, a share of 0.5 shows the lower 7, moved down by 7.
    shown->scroll = {0, all.y - height};
    shown->regionSize = {all.x, std::max(height, 0.01)};
    shown->setPosition({shown->position().x, all.y - height});
}
