// Frames of panels and buttons. Their middle is stretched, but not the corners of eight pixels. They are
// stored four times enlarged, as the interface uses screen pixels.
#include "art/Album.h"
#include <algorithm>

namespace {
constexpr int SIZE = 24, ZOOM = 4;

// How deep a pixel lies inside a square whose corners are cut by `cut` pixels.
int depth(int x, int y, int cut) {
    int dx = std::min(x, SIZE - 1 - x), dy = std::min(y, SIZE - 1 - y);
    return std::min({dx, dy, dx + dy - cut});
}

struct Style {
    Material frame = PANEL;
    int light = 3, dark = 2; // tones of the lit and the shaded side of the edge
    int fill = 1, alpha = 255;
    bool pressed = false;
};

void plate(Album& album, const char* name, const Style& style) {
    album.sheet(name, SIZE, SIZE).enlarged(ZOOM).animation("default", 1).draw([=](Drawing& d, double) {
        d.fill([&](int x, int y) {
            int deep = depth(x, y, 2);
            if (deep < 0) return Pixel{};
            bool lit = (x + y < SIZE - 1) != style.pressed;
            if (deep == 0) return pixel(PANEL, 0);
            if (deep == 1) return pixel(style.frame, lit ? style.light : style.dark);
            return pixel(PANEL, style.fill, style.alpha);
        });
    });
}

const Recipe RECIPE([](Album& album) {
    // The outer frame: a metal band with a rivet in each corner.
    album.sheet("panel_outside", SIZE, SIZE)
        .enlarged(ZOOM)
        .animation("default", 1)
        .draw([](Drawing& d, double) {
            d.fill([](int x, int y) {
                int deep = depth(x, y, 3);
                if (deep < 0) return Pixel{};
                bool lit = x + y < SIZE - 1;
                int cx = std::min(x, SIZE - 1 - x), cy = std::min(y, SIZE - 1 - y);
                if (deep > 3 && cx >= 4 && cx <= 5 && cy >= 4 && cy <= 5)
                    return pixel(FRAME, cx + cy == 8 ? 6 : 4);
                if (deep == 0 || deep == 3) return pixel(PANEL, 0);
                if (deep == 1) return pixel(FRAME, lit ? 6 : 4);
                if (deep == 2) return pixel(FRAME, lit ? 4 : 2);
                return pixel(PANEL, 1, 244);
            });
        });
    plate(album, "panel_inside", {PANEL, 5, 3, 3});
    plate(album, "panel_inside_dark", {PANEL, 3, 2, 1});
    plate(album, "panel_inside_dark_selected", {FRAME, 7, 5, 2});
    plate(album, "panel_danger", {DANGER, 4, 2, 2});
    plate(album, "panel_danger_selected", {DANGER, 6, 5, 4});
    plate(album, "../buttons/button_normal", {PANEL, 6, 2, 4});
    plate(album, "../buttons/button_hover", {FRAME, 7, 4, 5});
    plate(album, "../buttons/button_pressed", {FRAME, 6, 4, 3, 255, true});
    plate(album, "../buttons/button_disabled", {PANEL, 2, 1, 1, 200});
});
} // namespace
