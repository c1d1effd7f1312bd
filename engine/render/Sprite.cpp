#include "engine/render/Sprite.h"
#include "engine/render/Canvas.h"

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

namespace {
// Draws a part that reaches beyond the picture as several whole pictures side by side. Unlike a texture that
// the card repeats, these can lie in an atlas, so that one call draws the sprite together with its
// neighbours.
bool drawRepeated(Canvas& canvas, const Sprite& sprite, const Rect& part) {
    constexpr double MOST_PIECES = 64;
    auto& picture = sprite.texture();
    auto& material = sprite.material();
    bool isPlain = material && material->shader == "palette" && !sprite.flipX && !sprite.flipY;
    if (!isPlain || !picture || picture->path().empty() || picture->size().x <= 0) return false;
    Vec2 whole(picture->size()), from = (part.position / whole).floor(), to = (part.end() / whole).ceil();
    Vec2 count = to - from;
    if (count.x * count.y <= 1 || count.x * count.y > MOST_PIECES) return false;

    std::vector<Canvas::Corner> corners;
    std::vector<uint16_t> order;
    Vec2 start = sprite.extent()->position - part.position;
    for (float y = from.y; y < to.y; ++y)
        for (float x = from.x; x < to.x; ++x) {
            Rect piece = Rect(Vec2(x, y) * whole, whole).intersection(part);
            if (!canvas.shows({start + piece.position, piece.size})) continue;
            auto first = uint16_t(corners.size());
            Vec2 a = piece.position, b = piece.end();
            // Neighbouring pieces share their corners, so that no gap shows between them.
            for (Vec2 corner : {a, Vec2(b.x, a.y), b, Vec2(a.x, b.y)})
                corners.push_back({start + corner, corner / whole - Vec2(x, y), {}});
            for (int i : {0, 1, 2, 0, 2, 3}) order.push_back(uint16_t(first + i));
        }
    canvas.triangles(picture, corners, order);
    return true;
}
} // namespace

void Sprite::draw(Canvas& canvas) const {
    Vec2 size = this->size();
    Rect part(scroll + size * Vec2(cell()), size);
    if (!drawRepeated(canvas, *this, part)) show(canvas, picture, part);
}
