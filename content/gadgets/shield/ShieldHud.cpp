/*
 * Draws two bars from four team values: the strength as a share of its maximum, and the additional
 * strength as a share of the overcharge. A change to one of the four redraws both.
 */
#include "content/gadgets/shield/ShieldHud.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"

REGISTER(ShieldHud, c) {}

void ShieldHud::init() {
    Super::init();
    for (auto key : {".shield.maxstrength", ".shield.overchargestrength", ".shield.strength",
                     ".shield.additionalstrength"})
        Data->follow(this, teamId + key, &ShieldHud::showFilling);
}

void ShieldHud::showFilling() {
    double most = of(".maxstrength"), overcharge = of(".overchargestrength"),
           left = of(".additionalstrength");
    // A maximum of 0 gives an empty bar.
    fill(bar->child<Sprite>("ShieldFilling"), most > 0 ? of(".strength") / most : 0);
    fill(bar->child<Sprite>("OverchargeFilling"), overcharge > 0 ? left / overcharge : 0);
    overchargeOverlay->setVisible(left > 0);
}
