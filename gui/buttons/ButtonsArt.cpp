// Pictures of check boxes, sliders, scroll bars, separators and the focus, enlarged four times.
#include "art/Album.h"
#include <algorithm>

namespace {
constexpr int ZOOM = 4;

// Adds a still picture whose pixels come from paint(), which also gets the distance to the nearest
// side as depth, 0 at the rim, to shade in rings. [=] copies paint, as the drawing may run after
// the caller's temporary is gone.
void flat(Album& album, const char* name, int width, int height,
          const std::function<Pixel(int x, int y, int depth)>& paint) {
    album.sheet(name, width, height).enlarged(ZOOM).animation("default", 1).draw([=](Drawing& d, double) {
        d.fill([=](int x, int y) {
            int dx = std::min(x, width - 1 - x), dy = std::min(y, height - 1 - y);
            if (dx + dy < 1) return Pixel{}; // no sharp corners
            return paint(x, y, std::min(dx, dy));
        });
    });
}

// A dark hollow, shaded on the upper left.
Pixel hollow(int x, int y, int depth, int width) {
    if (depth == 0) return pixel(PANEL, 0);
    // Dark toward the upper left and light toward the lower right: in a box 10 wide, (1, 1) gets 1
    // and (8, 8) gets 4.
    if (depth == 1) return pixel(PANEL, x + y < width - 1 ? 1 : 4);
    return pixel(PANEL, 2);
}

void knob(Album& album, const char* name, Material edge) {
    constexpr int WIDTH = 8, HEIGHT = 11;
    flat(album, name, WIDTH, HEIGHT, [=](int x, int y, int depth) {
        if (depth == 0) return pixel(PANEL, 0);
        bool lit = x == 1 || y == 1;
        if (depth == 1) return pixel(edge, lit ? 7 : 4);
        return pixel(PANEL, x == WIDTH / 2 ? 3 : 5); // a notch in the middle
    });
}

const Recipe RECIPE([](Album& album) {
    constexpr int BOX_SIZE = 10;
    flat(album, "checkbox_normal", BOX_SIZE, BOX_SIZE,
         [](int x, int y, int depth) { return hollow(x, y, depth, BOX_SIZE); });
    // Not made by flat(), because the tick has to be stamped over the filled box.
    album.sheet("checkbox_checked", BOX_SIZE, BOX_SIZE)
        .enlarged(ZOOM)
        .animation("default", 1)
        .draw([](Drawing& d, double) {
            d.fill([](int x, int y) {
                int dx = std::min(x, BOX_SIZE - 1 - x), dy = std::min(y, BOX_SIZE - 1 - y);
                return dx + dy < 1 ? Pixel{} : hollow(x, y, std::min(dx, dy), BOX_SIZE);
            });
            d.stamp(2, 2, FRAME, {"     7", "    76", "7  76 ", "6776  ", " 66   "});
        });
    knob(album, "slider_knob", PANEL);
    knob(album, "slider_knob_focus", FRAME);
    flat(album, "slider_track", 12, 5, [](int, int y, int depth) {
        return pixel(PANEL, depth == 0 ? 0 : y == 1 ? 1 : 2);
    });
    // As large as the track, with its inner rows getting darker downward: 6, 5, 4.
    flat(album, "slider_filled", 12, 5, [](int, int y, int depth) {
        return depth == 0 ? pixel(PANEL, 0) : pixel(FIRE, y == 1 ? 6 : y == 2 ? 5 : 4);
    });
    flat(album, "scroll_thumb", 3, 9, [](int x, int, int) {
        return pixel(FRAME, x == 0 ? 5 : x == 1 ? 4 : 2);
    });
    // Only the centre pixel has depth 1; the corners stay clear.
    flat(album, "separator", 3, 3, [](int, int, int depth) { return pixel(PANEL, depth == 0 ? 1 : 5); });
    // Drawn over the focused control: only a bright edge.
    flat(album, "button_focus", 24, 24, [](int x, int y, int depth) {
        // Leaves a ring two pixels thick. The four sums clear three pixels at each corner, such as
        // (0, 0), (1, 0) and (0, 1), where flat() alone would clear one.
        if (depth > 1 || x + y < 2 || x + 23 - y < 2 || 23 - x + y < 2 || 46 - x - y < 2) return Pixel{};
        return pixel(FRAME, depth == 0 ? 7 : 5);
    });
});
} // namespace
