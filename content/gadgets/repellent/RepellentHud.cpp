/*
 * Shows the growth of a team's repellent on two bars. A change of the growth or of the overcharge
 * runs showFilling, which sets both bars and the overlay anew.
 */
#include "content/gadgets/repellent/RepellentHud.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"

REGISTER(RepellentHud, c) {}

void RepellentHud::init() {
    Super::init();
    for (auto key : {".repellent.currentgrowth", ".repellent.overcharged"})
        Data->follow(this, teamId + key, &RepellentHud::showFilling);
}

void RepellentHud::showFilling() {
    double growth = of(".currentgrowth");
    // From a growth of 1 on, the brew bar empties and the ready bar takes over, full.
    fill(bar->child<Sprite>("BrewFilling"), growth < 1 ? growth : 0);
    fill(bar->child<Sprite>("ReadyFilling"), growth < 1 ? 0 : 1);
    overchargeOverlay->setVisible(of(".overcharged") != 0);
}
