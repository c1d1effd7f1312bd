// Outlines of things that can be picked up: one for "can be taken", one for "is carried".
//   outline(d, paint, t, TAKE_IT);     // draws only the outline around what `paint` draws
#pragma once
#include "art/Album.h"

inline constexpr Pixel TAKE_IT = pixel(TEXT, 7), TAKEN = pixel(ROPE, 5);

inline void outline(Drawing& d, const Sheet::Paint& paint, double t, Pixel colour) {
    Drawing inner(d.width, d.height);
    paint(inner, t);
    auto pixels = inner.develop();
    auto covers = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < d.width && y < d.height && pixels[size_t(y * d.width + x)].alpha > 0;
    };
    d.fill([&](int x, int y) {
        bool touches = covers(x - 1, y) || covers(x + 1, y) || covers(x, y - 1) || covers(x, y + 1);
        return touches && !covers(x, y) ? colour : Pixel{};
    });
}
