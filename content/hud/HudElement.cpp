#include "content/hud/HudElement.h"
#include "engine/render/Canvas.h"

REGISTER(HudElement, c) {
    c.field("element_size", &HudElement::element_size)
        .field("layoutWeights", &HudElement::layoutWeights)
        .field("layoutPriority", &HudElement::layoutPriority);
}

void HudElement::resize(Vec2 cells) {
    setSize(cells * HudGrid::CELL);
    if (std::exchange(element_size, cells) != cells) request_rebuild();
}

void HudElement::drawBar(Canvas& canvas, const Rect& area, Fill fill, const Colour& tint) {
    constexpr double PATCH = 4, HEIGHT = 7; // size of each colour's patch in the picture
    if (area.size.x > 0)
        canvas.picture(Texture::load("content/hud/fills"), area, {int(fill) * PATCH + 1, 0, 2, HEIGHT}, tint);
}

constexpr Vec2 DIGIT{4, 6};
double HudElement::widthOf(int64_t number) {
    return double(std::to_string(number).size()) * (DIGIT.x + 1) - 1;
}
void HudElement::drawNumber(Canvas& canvas, int64_t number, Vec2 at, bool fromRight) {
    if (fromRight) at.x -= float(widthOf(number));
    for (char digit : std::to_string(number)) {
        canvas.picture(Texture::load("content/hud/digits"), {at, DIGIT},
                       {Vec2((digit - '0') * DIGIT.x, 0), DIGIT});
        at.x += DIGIT.x + 1;
    }
}
