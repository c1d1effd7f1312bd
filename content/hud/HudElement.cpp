/*
 * Gives HUD elements their size in cells, and draws bars and numbers from picture sheets that they
 * share.
 */
#include "content/hud/HudElement.h"
#include "engine/render/Canvas.h"

REGISTER(HudElement, c) {
    c.field("element_size", &HudElement::elementSize)
        .field("layoutWeights", &HudElement::layoutWeights)
        .field("layoutPriority", &HudElement::layoutPriority);
}

void HudElement::resize(Vec2 cells) {
    setSize(cells * HudGrid::CELL_SIZE);
    // Asks only after a real change, so an element may call this in every frame without causing a
    // layout each time.
    if (std::exchange(elementSize, cells) != cells) requestRebuild();
}

void HudElement::drawBar(Canvas& canvas, const Rect& area, Fill fill, const Colour& tint) {
    constexpr double PATCH_WIDTH = 4, PATCH_HEIGHT = 7; // fills.png has a patch of this size for each colour
    // Stretches just the middle 2 of a patch's 4 columns, for `Health` those from x = 9, which
    // keeps the neighbouring colours out.
    if (area.size.x > 0)
        canvas.picture(Texture::load("content/hud/fills"), area,
                       {int(fill) * PATCH_WIDTH + 1, 0, 2, PATCH_HEIGHT}, tint);
}

constexpr Vec2 DIGIT_SIZE{4, 6};
double HudElement::widthOf(int64_t number) {
    // A gap of one pixel follows each digit but the last: 123 is 3 * 5 - 1 = 14 wide.
    return double(std::to_string(number).size()) * (DIGIT_SIZE.x + 1) - 1;
}
// The number must not be negative, as the sheet has no minus sign.
void HudElement::drawNumber(Canvas& canvas, int64_t number, Vec2 at, bool fromRight) {
    if (fromRight) at.x -= float(widthOf(number));
    for (char digit : std::to_string(number)) {
        canvas.picture(Texture::load("content/hud/digits"), {at, DIGIT_SIZE},
                       {Vec2((digit - '0') * DIGIT_SIZE.x, 0), DIGIT_SIZE});
        at.x += DIGIT_SIZE.x + 1;
    }
}
