#include "content/gadgets/shield/ShieldHud.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"

REGISTER(ShieldHud, c) {}

namespace {
constexpr struct {
    int filling, whole; // pixels
} BARS[] = {{7, 18}, {11, 22}, {15, 26}, {19, 30}};
constexpr int SLOTS = 3, CHARGE_PIXELS[SLOTS + 1] = {0, 5, 8, 11};
} // namespace

void ShieldHud::onBuilt() {
    bar = child<Node2D>("Bar");
    shieldFilling = bar->child<Sprite>("ShieldFilling");
    overchargeFilling = bar->child<Sprite>("OverchargeFilling");
    abilityFilling = bar->child<Sprite>("AbilityDurationFilling");
    overchargeOverlay = bar->child<AnimatedSprite>("OverchargeOverlay");
    laststandOverlay = bar->child<AnimatedSprite>("LaststandOverlay");
}

void ShieldHud::init() {
    Data->follow(this, teamId + ".shield.remainingbattleuses", &ShieldHud::showUpTo, "Charge");
    Data->follow(this, teamId + ".shield.battleuses", &ShieldHud::setUses);
    Data->follow(this, teamId + ".shield.stage", &ShieldHud::setStage);
    for (auto key : {".shield.maxstrength", ".shield.overchargestrength", ".shield.strength",
                     ".shield.additionalstrength"})
        Data->follow(this, teamId + key, &ShieldHud::showStrength);
    Data->follow(this, teamId + ".shield.remainingabilityduration", &ShieldHud::showAbility);
}

void ShieldHud::showUpTo(std::string part, int count) {
    for (int i = 1; i <= SLOTS; ++i) descendant<Node2D>(part + std::to_string(i))->setVisible(i <= count);
}
void ShieldHud::setUses(int uses) {
    showUpTo("Slot", uses);
    if (uses >= 1 && uses <= SLOTS) chargePixels = CHARGE_PIXELS[uses];
    layOut();
}
void ShieldHud::setStage(int bought) {
    stage = std::clamp(bought, 1, int(std::size(BARS)));
    layOut();
}

// Whole cells alone count: the bar stands in the middle of what is left of the last one.
void ShieldHud::layOut() {
    auto& size = BARS[stage - 1];
    double cells = (chargePixels + size.whole) / HudGrid::CELL, rest = cells - std::floor(cells);
    bool fits = rest < 0.2;
    resize({element_size.x, fits ? std::floor(cells) : std::ceil(cells)});
    bar->setPosition({bar->position().x, chargePixels + 1 + (fits ? 0 : rest * 1.5)});
    bar->child<Sprite>("Frame")->setTexture(
        Texture::load("content/gadgets/shield/bar" + std::to_string(stage)));
    for (auto overlay : {overchargeOverlay, laststandOverlay})
        overlay->setPosition({overlay->position().x, 5.0 + size.filling});
    showStrength();
}

// From its foot up.
void ShieldHud::fill(Sprite* part, double share) {
    int most = BARS[stage - 1].filling;
    double height = std::round(most * clamp(share, 0, 1));
    part->setVisible(height > 0);
    part->regionSize = {double(part->texture()->size().x), height};
    part->setPosition({part->position().x, 1 + most - height});
}

void ShieldHud::showStrength() {
    double most = of(".shield.maxstrength"), overcharge = of(".shield.overchargestrength"),
           left = of(".shield.additionalstrength");
    fill(shieldFilling, most > 0 ? of(".shield.strength") / most : 0);
    fill(overchargeFilling, overcharge > 0 ? left / overcharge : 0);
    overchargeOverlay->setVisible(left > 0);
}

void ShieldHud::showAbility(double left, double before) {
    laststandOverlay->setVisible(left > 0);
    if (before <= 0) longestAbility = left;
    fill(abilityFilling, before > 0 && longestAbility > 0 ? left / longestAbility : 0);
}
