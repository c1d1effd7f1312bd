// The panels of the upgrade tree, with an icon on the left and the price beside it. Those of upgrades that
// can be bought, or were bought, are bright.
#include "art/Album.h"
#include <algorithm>

namespace {
constexpr int ZOOM = 4, PRICE_LEFT = 14;

struct Plate {
    int width, height, cut = 2;
    Material frame = PANEL;
    int light = 3, dark = 2, fill = 1;
    bool hasPrice = false, repeats = false;
};
// Steps inward from the border: 0 on the outline, negative outside. The third term slants the
// corners: with a cut of 2, (0, 0) gives -2 and is left out, while (1, 1) gives 0 and lies on the
// outline. A cut of 0 leaves the corners square.
int depth(int x, int y, const Plate& p) {
    int dx = std::min(x, p.width - 1 - x), dy = std::min(y, p.height - 1 - y);
    return std::min({dx, dy, dx + dy - p.cut});
}

void plate(Album& album, const std::string& name, const Plate& p) {
    album.sheet(name, p.width, p.height).enlarged(ZOOM).animation("default", 1).draw([=](Drawing& d, double) {
        d.fill([=](int x, int y) {
            int deep = depth(x, y, p);
            if (deep < 0) return Pixel{};
            if (deep == 0) return pixel(PANEL, 0);
            // Light falls from the upper left: on a plate of 32 x 12 the frame is light while x +
            // y is below 22, and dark from there on.
            if (deep == 1) return pixel(p.frame, x + y < (p.width + p.height) / 2 ? p.light : p.dark);
            if (p.hasPrice && x == PRICE_LEFT) return pixel(p.frame, p.dark);
            // The price's side is one shade darker than the icon's, but never below 0, so a fill
            // of 1 becomes 0.
            return pixel(PANEL, p.hasPrice && x > PRICE_LEFT ? std::max(0, p.fill - 1) : p.fill);
        });
        // Stamped after the fill, which would cover it. It takes columns 10 to 12, just left of
        // the dividing column 14.
        if (p.repeats) d.stamp(PRICE_LEFT - 4, 2, p.frame, {".66", "6.6", "66."});
    });
}
// Colours only the two outer rings and leaves the inside empty, so that the plate can be seen
// through it.
void focus(Album& album, const std::string& name, int width, int height) {
    Plate p{width, height};
    album.sheet(name, width, height).enlarged(ZOOM).animation("default", 1).draw([=](Drawing& d, double) {
        d.fill([=](int x, int y) {
            int deep = depth(x, y, p);
            return deep == 0 || deep == 1 ? pixel(LAMP, deep == 0 ? 7 : 6) : Pixel{};
        });
    });
}

const Recipe RECIPE([](Album& album) {
    const struct {
        std::string name;
        int width, height;
    } kinds[] = {{"one", 32, 12}, {"two", 48, 12}};
    for (auto& [name, width, height] : kinds) {
        for (std::string repeats : {"", "_reload", "_reload_extra"}) {
            // Both suffixes count as repeating, so "_reload" and "_reload_extra" get the same
            // drawing under different names.
            Plate p{width, height, 2, PANEL, 3, 2, 1, true, !repeats.empty()};
            plate(album, name + repeats + "_dark", p);
            // The bright plate keeps the size, the price and the repeat sign of the dark one.
            // Changing p here is harmless to the dark sheet, since its drawing captured a copy.
            p.frame = FRAME, p.light = 7, p.dark = 4, p.fill = 4;
            plate(album, name + repeats + "_bright", p);
        }
        focus(album, name + "_focus", width, height);
    }
    // The values stand in the order of Plate's fields. The list stops at fill, so these plates
    // have neither a price column nor a repeat sign.
    plate(album, "zero_bright", {32, 12, 2, LAMP, 6, 4, 3});
    plate(album, "zero_dark", {32, 12, 2, PANEL, 2, 1, 0});
    plate(album, "square_bright", {32, 12, 0, LAMP, 6, 4, 3});
    plate(album, "square_dark", {32, 12, 0, PANEL, 2, 1, 0});
    plate(album, "big", {22, 22, 4, FRAME, 7, 4, 3});
    plate(album, "big_place", {48, 26, 4, FRAME, 7, 4, 3}); // leaves room for a small Kolv beside the icon
    plate(album, "big_square", {26, 26, 0, LAMP, 6, 4, 3});
    plate(album, "big_danger", {26, 26, 4, DANGER, 6, 3, 1});
    plate(album, "big_dark", {22, 22, 4, PANEL, 3, 2, 1});
    plate(album, "big_square_dark", {22, 22, 0, PANEL, 3, 2, 1});
    focus(album, "zero_focus", 32, 12);
    focus(album, "square_focus", 32, 12);
    focus(album, "big_focus", 22, 22);
    plate(album, "panel_track", {24, 24, 2, PANEL, 3, 2, 2});
    plate(album, "panel_lockgroup_open", {24, 24, 2, FRAME, 5, 3, 2});
    plate(album, "panel_lockgroup_closed", {24, 24, 2, PANEL, 2, 1, 1});
});
} // namespace
