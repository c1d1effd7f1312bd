/*
 * Lays the upright bar out again whenever the data behind it changes. The handlers for uses and
 * level store their number and call layOut, which sizes the element, shifts the bar and ends with
 * showFilling; the ability's duration goes straight to fill. onBuilt has to run first, because the
 * handlers use the nodes that it looks up.
 */
#include "content/gadgets/BarHud.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"

REGISTER(BarHud, c) { c.field("techId", &BarHud::techId); }

namespace {
constexpr struct {
    int filling, whole; // heights of the filling of a full bar, and of the whole picture
} BARS[] = {{7, 18}, {11, 22}, {15, 26}, {19, 30}};
constexpr int SLOTS = 3, CHARGE_PIXELS[SLOTS + 1] = {0, 5, 8, 11};
} // namespace

void BarHud::onBuilt() {
    bar = child<Node2D>("Bar");
    abilityFilling = bar->child<Sprite>("AbilityDurationFilling");
    overchargeOverlay = bar->child<AnimatedSprite>("OverchargeOverlay");
    abilityOverlay = bar->child<AnimatedSprite>("AbilityOverlay");
}

void BarHud::init() {
    std::string gadget = teamId + "." + techId;
    Data->follow(this, gadget + ".remainingbattleuses", &BarHud::showUpTo, "Charge");
    Data->follow(this, gadget + ".battleuses", &BarHud::setUses);
    Data->follow(this, gadget + ".stage", &BarHud::setStage);
    Data->follow(this, gadget + ".remainingabilityduration", &BarHud::showAbility);
}

void BarHud::showUpTo(std::string part, int count) {
    for (int i = 1; i <= SLOTS; ++i) descendant<Node2D>(part + std::to_string(i))->setVisible(i <= count);
}
void BarHud::setUses(int uses) {
    showUpTo("Slot", uses);
    // With 0 uses, or more than 3, the bar keeps its former offset.
    if (uses >= 1 && uses <= SLOTS) chargePixels = CHARGE_PIXELS[uses];
    layOut();
}
void BarHud::setStage(int bought) {
    // Keeps BARS[stage - 1] in range: 0 becomes 1, and 6 becomes 4.
    stage = std::clamp(bought, 1, int(std::size(BARS)));
    layOut();
}

// The height of a HUD element is a whole number of cells. A bar that only partly fills its last cell is moved
// down a little.
void BarHud::layOut() {
    auto& size = BARS[stage - 1];
    double cells = (chargePixels + size.whole) / HudGrid::CELL_SIZE, rest = cells - std::floor(cells);
    bool fits = rest < 0.2;
    resize({elementSize.x, fits ? std::floor(cells) : std::ceil(cells)});
    bar->setPosition({bar->position().x, chargePixels + 1 + (fits ? 0 : rest * 1.5)});
    bar->child<Sprite>("Frame")->setTexture(
        Texture::load("content/gadgets/" + techId + "/bar" + std::to_string(stage)));
    for (auto overlay : {overchargeOverlay, abilityOverlay})
        overlay->setPosition({overlay->position().x, 5.0 + size.filling});
    showFilling();
}

void BarHud::fill(Sprite* part, double share) {
    int most = BARS[stage - 1].filling;
    // The lower edge stays put: at level 1, a share of 0.5 gives round(3.5) = 4 pixels placed at
    // 4, and a full bar gives 7 placed at 1, so both end at 8.
    double height = std::round(most * clamp(share, 0, 1));
    part->setVisible(height > 0);
    part->regionSize = {double(part->texture()->size().x), height};
    part->setPosition({part->position().x, 1 + most - height});
}

void BarHud::showAbility(double left, double before) {
    abilityOverlay->setVisible(left > 0);
    // A change from zero starts a new count, whose first value becomes the full length: after 10,
    // a later 5 fills half.
    if (before <= 0) longestAbility = left;
    fill(abilityFilling, before > 0 && longestAbility > 0 ? left / longestAbility : 0);
}
