#include "engine/render/Sprite.h"

REGISTER(Sprite, c) {
    c.field("texture", &Sprite::texture, &Sprite::setTexture)
        .field("grid", &Sprite::grid)
        .field("frames", &Sprite::noSheet, &Sprite::setFrames)
        .field("frame", &Sprite::shownFrame, &Sprite::setFrame)
        .field("scroll", &Sprite::scroll)
        .field("regionSize", &Sprite::regionSize);
}

void Sprite::setFrames(const Shared<Sheet>& sheet) {
    if (!sheet) return;
    picture = sheet->texture;
    grid = {sheet->columns, sheet->frameCount() / sheet->columns};
}

Vec2i Sprite::cell() const {
    Vec2i most = grid.max({1, 1});
    int shown = clamp(number, 0, most.x * most.y - 1);
    return {shown % most.x, shown / most.x};
}

Vec2 Sprite::size() const {
    Vec2 area = regionSize == Vec2() && picture ? Vec2(picture->size()) : regionSize;
    return area / Vec2(grid.max({1, 1}));
}

void Sprite::draw(Canvas& canvas) const {
    Vec2 size = this->size();
    show(canvas, picture, {scroll + size * Vec2(cell()), size});
}
