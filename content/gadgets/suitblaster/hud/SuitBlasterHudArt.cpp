// The little miner in the HUD: brass fills it from below while a charge loads, and it lights up once all
// charges are there.
#include "art/Album.h"

namespace {
// Draws the HUD pictures from one pattern of tones. The filled miners use its digits for shading,
// while the figure behind them uses flat inks that ignore the digits and keep only the shape.
constexpr int WIDTH = 8, HEIGHT = 12;
constexpr std::string_view MINER[HEIGHT] = {"..4554..", ".456665.", ".455555.", "34444443",
                                            "..3663..", "..3553..", ".345543.", "35455453",
                                            "34.44.43", "..4444..", "..4..4..", ".34..43."};

void miner(Drawing& d, int left, int top, const std::function<Pixel(int tone)>& ink) {
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x)
            if (MINER[y][size_t(x)] != '.') d.dot(left + x, top + y, ink(MINER[y][size_t(x)] - '0'));
}
void filled(Album& album, const char* name, Material material, int brighter) {
    album.picture(name, WIDTH, HEIGHT, [=](Drawing& d) {
        miner(d, 0, 0, [=](int tone) { return pixel(material, tone + brighter); });
    });
}

const Recipe RECIPE([](Album& album) {
    filled(album, "suitblaster_ready", LAMP, 1);
    filled(album, "suitblaster_load", BRASS, 0);
    auto figure = [](Drawing& d, int rim) {
        auto flat = [](Material material, int tone) { return [=](int) { return pixel(material, tone); }; };
        // Four copies, each one pixel off (1, 1), form the rim. The panel copy must come last, as
        // it covers their middle. The sheet is 2 pixels larger each way to hold the rim.
        if (rim > 0)
            for (auto [x, y] : {std::pair{0, 1}, {2, 1}, {1, 0}, {1, 2}}) miner(d, x, y, flat(FIRE, rim));
        miner(d, 1, 1, flat(PANEL, 3));
    };
    album.sheet("figure", WIDTH + 2, HEIGHT + 2)
        .animation("loading", 1)
        .draw([=](Drawing& d, double) { figure(d, 0); })
        .animation("ready", 4, 5)
        .draw([=](Drawing& d, double t) {
            // The rim pulses: tone 3 at the start, 5 at half time, 4 in between.
            figure(d, t == 0.5 ? 5 : t == 0 ? 3 : 4);
        });
    album.picture("slot", 2, 3, [](Drawing& d) { d.fill([](int, int) { return pixel(PANEL, 3); }); });
    // Lit from above: the three rows get tones 6, 5 and 4.
    album.picture("mark", 2, 3, [](Drawing& d) { d.fill([](int, int y) { return pixel(LAMP, 6 - y); }); });
});
} // namespace
