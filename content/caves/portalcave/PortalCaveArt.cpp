// A ring of light between standing stones. It turns, and gulps when something falls in.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <algorithm>
#include <cmath>

namespace {
void stones(Drawing& d) {
    hangingRock(d, 111, 6);
    rubble(d, 112, 6);
    // The stones span 8 * 0.56 = 4.48 radians of the circle, which leaves a gap of about 1.8
    // radians at the bottom.
    for (int i = 0; i < 9; ++i) {
        double turn = 0.9 + i * 0.56;
        Vec3 at{36 + std::cos(turn + 1.57) * 29, 36 + std::sin(turn + 1.57) * 29, -1};
        d.ball(at, {5 + 2 * grain(i, 1, 5), 5, 4}, {ROCK, 0.08 + 0.1 * grain(i, 2, 5), 0.2});
        d.dot(int(at.x), int(at.y), PORTAL, 5), d.dot(int(at.x), int(at.y) + 1, PORTAL, 4);
    }
}
void ring(Drawing& d, double t, double gulp) {
    d.fill([=](int x, int y) {
        double u = x + 0.5 - 28, v = y + 0.5 - 28, off = std::hypot(u, v), turn = std::atan2(v, u);
        // Here and in the swirl, turn is multiplied by a whole number, so the waves meet where
        // atan2 jumps from pi to -pi. A fraction would show a seam there.
        double rim = 23 - 5 * gulp + 1.2 * std::sin(turn * 5 + t * 6.283);
        if (off > rim + 2) return Pixel{};
        double swirl = 0.5 + 0.5 * std::sin(turn * 3 + off * 0.42 + t * 6.283 * (1 + gulp));
        double near = std::clamp(off / rim, 0.0, 1.0);
        // The tone rises toward the rim: 1 + 3.2 + 2.2 = 6.4 at most before the weave. A full gulp
        // adds 2 more, hence the cap at 7.
        int tone =
            int(std::lround(1 + 3.2 * near * near + 2.2 * swirl * near + 2 * gulp + 0.5 * weave(x, y)));
        return pixel(PORTAL, std::min(tone, 7), off > rim ? 130 : int(150 + 90 * near));
    });
}

const Recipe RECIPE([](Album& album) {
    album.picture("stones", 72, 72, stones);
    auto& sheet = album.sheet("ring", 56, 56);
    for (auto name : {"idle1", "idle2"})
        sheet.animation(name, 12, 10).draw([](Drawing& d, double t) { ring(d, t, 0); });
    for (auto name : {"teleport1", "teleport2"})
        sheet.animation(name, 8, 20, Once).draw([](Drawing& d, double t) {
            // Half a turn of the sine takes the gulp from 0 to 1 and back, so the ring ends in the
            // shape in which the idle one begins.
            ring(d, t, std::sin(t * 3.1416));
        });
});
} // namespace
