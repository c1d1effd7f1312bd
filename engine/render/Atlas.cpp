#include "engine/render/Atlas.h"
#include "engine/render/Pixels.h"
#include <algorithm>

const AtlasSeat* Atlas::seat(Texture* texture, bool isDrawnAlone) {
    if (isDrawnAlone) return nullptr;
    // Once the graphics card has a texture without free places, the copy in this program only takes memory.
    if (full && full->stale.empty()) full->source = Image(), full = {};
    if (!texture) {
        if (white) return white.get();
        Image spot(1, 1);
        spot.fill(Colour::WHITE);
        AtlasSeat seat = place(spot);
        seat.from = seat.of({0.5, 0.5}), seat.size = {};
        return (white = std::make_shared<AtlasSeat>(seat)).get();
    }
    if (texture->seat) return texture->seat.get();
    Vec2i size = texture->size();
    if (!texture->still || size == Vec2i() || std::max(size.x, size.y) > LARGEST_SIDE ||
        size.x * size.y > MOST_PIXELS)
        return nullptr;
    texture->seat = std::make_shared<AtlasSeat>(place(pixelsOf(*texture)));
    return texture->seat.get();
}

// Finds a place in a row of pictures of about the same height. The picture's edge is repeated around it, so
// that filtering never shows its neighbours.
AtlasSeat Atlas::place(const Image& image) {
    Vec2i size = image.size(), needed = size + Vec2i(2, 2);
    auto fits = [&](const Shelf& shelf) {
        return shelf.height >= needed.y && shelf.height <= needed.y * 5 / 4 + 2 &&
               shelf.used + needed.x <= WIDTH;
    };
    auto shelf = std::ranges::find_if(shelves, fits);
    if (shelf == shelves.end()) {
        int top = shelves.empty() ? 0 : shelves.back().top + shelves.back().height;
        if (!sheet || top + needed.y > HEIGHT) {
            full = std::exchange(sheet, Texture::of(Image(WIDTH, HEIGHT)));
            shelves.clear();
            top = 0;
        }
        shelf = shelves.insert(shelves.end(), {top, needed.y, 0});
    }
    Vec2i at(std::exchange(shelf->used, shelf->used + needed.x) + 1, shelf->top + 1);

    Image framed(needed.x, needed.y);
    framed.copyFrom(image, {{}, size}, {1, 1});
    framed.copyFrom(image, {0, 0, size.x, 1}, {1, 0});
    framed.copyFrom(image, {0, size.y - 1, size.x, 1}, {1, size.y + 1});
    framed.copyFrom(image, {0, 0, 1, size.y}, {0, 1});
    framed.copyFrom(image, {size.x - 1, 0, 1, size.y}, {size.x + 1, 1});
    sheet->update(framed, at - Vec2i::ONE);
    Vec2 all(sheet->size());
    return {sheet, Vec2(at) / all, Vec2(size) / all};
}
