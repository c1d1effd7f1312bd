// The bones of a Tarrow that never came home, and a candle in a hollow fruit.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <algorithm>
#include <cmath>

namespace {
void crypt(Drawing& d) {
    hangingRock(d, 141, 8);
    rubble(d, 142, 7);
    // The five strands fan out from the corner at (66, 4), at angles from 0.06 to 1.5 radians: the
    // first runs almost level to the left, the last almost straight down.
    for (int strand = 0; strand < 5; ++strand) // webs in the corner
        for (int i = 0; i < 22; ++i) {
            double turn = strand * 0.36 + 0.06;
            d.dot(int(66 - std::cos(turn) * i), int(4 + std::sin(turn) * i), CLOTH, 5);
            // Cross threads hang at i = 6, 13 and 20. Each reaches to the next strand, so the last
            // strand has none. The term k * (0.36 - k) is zero at both ends and largest halfway,
            // where it pulls the thread in by almost 4 pixels.
            if (strand < 4 && i % 7 == 6)
                for (double k = 0; k < 0.36; k += 0.05)
                    d.dot(int(66 - std::cos(turn + k) * (i - 4 * k * (0.36 - k) * 30)),
                          int(4 + std::sin(turn + k) * i), CLOTH, 4);
        }
    d.capsule({9, 64, 2}, {17, 52, 2}, 0.9, 0.9, {BARK, 0.04}); // its last tool
    d.capsule({12, 50, 3}, {22, 55, 3}, 0.8, 1.5, {STEEL, 0, 0.4});
}
void skeleton(Drawing& d, double t) {
    // Only the skull, its eyes and the helmet use nod; the body keeps still.
    double nod = std::sin(t * 6.283) * 0.7;
    Ink bone{BONE, 0.1, 0.2};
    d.capsule({20, 18, 0}, {20, 32, 0}, 1.2, 1.4, bone);
    // Four ribs, each 0.6 narrower than the one above: 6.5, 5.9, 5.3 and 4.7.
    for (int i = 0; i < 4; ++i) d.ring({20, 20.0 + i * 3, 2}, {6.5 - i * 0.6, 2.4}, 0.8, bone, 0.1, 3.04);
    for (double side : {-1.0, 1.0}) {
        d.capsule({20 + side * 6, 19, 1}, {20 + side * 10, 27, 1}, 1, 0.9, bone);
        d.capsule({20 + side * 10, 27, 1}, {20 + side * 6, 33, 3}, 0.9, 0.8, bone);
        d.capsule({20 + side * 2, 33, 2}, {20 + side * 10, 34, 3}, 1.3, 1.1, bone);
        d.capsule({20 + side * 10, 34, 3}, {20 + side * 13, 39, 3}, 1.1, 1, bone);
    }
    d.ball({20 + nod, 11, 4}, {6.4, 6, 6}, {BONE, 0.16, 0.4});
    d.ball({20 + nod, 16, 5}, {3.8, 2.6, 4}, bone);
    for (double x : {-2.5, 2.5}) d.ball({20 + nod + x, 11.5, 12}, {1.7, 1.9, 1}, {RUBBER, -0.2});
    // Cuts the next ball off at y = 9, which makes a dome of it. The limit has to be lifted again
    // afterwards, or the lamp and later shapes would be cut too.
    d.bottom = 9;
    d.ball({20 + nod, 9, 6}, {8, 6.5, 7}, {BRASS, 0.02, 0.5}); // its helmet
    d.bottom = 1e9;
    d.ball({20 + nod, 5.5, 13}, {2, 2, 1}, {LAMP, -0.1, 0.6});
}
void pumpkin(Drawing& d, double t) {
    // The second sine runs three times as fast as the first. Both complete whole periods from t =
    // 0 to 1, so the flicker loops without a jump.
    double flame = 0.1 + 0.1 * std::sin(t * 6.283) + 0.06 * std::sin(t * 18.85);
    // From the outer ribs to the middle one, which also lies furthest forward: the depths are 1,
    // 1, 2, 2 and 3.
    for (int i : {-2, 2, -1, 1, 0})
        d.ball({12 + i * 3.2, 13, double(3 - std::abs(i))}, {4.4, 7, 5}, {FIRE, -0.02, 0.3});
    d.capsule({12, 7, 4}, {13.5, 3, 4}, 1.2, 0.9, {MOSS, 0.05});
    auto cut = [&](std::initializer_list<std::pair<int, int>> cells) {
        // At t = 0 flame is 0.1, which gives shade 5 + 1 = 6.
        for (auto [x, y] : cells) d.dot(x, y, LAMP, 5 + int(12 * flame));
    };
    cut({{8, 11}, {9, 10}, {9, 11}, {10, 11}, {14, 11}, {15, 10}, {15, 11}, {16, 11}});
    cut({{7, 14},
         {8, 15},
         {9, 15},
         {10, 16},
         {11, 15},
         {12, 16},
         {13, 15},
         {14, 16},
         {15, 15},
         {16, 15},
         {17, 14},
         {9, 16},
         {15, 16}});
}
void flash(Drawing& d, double t) {
    // The flash grows from 6 to 28 pixels by t = 0.5 and then only fades. With its centre at 32 it
    // stays within the sheet of 64.
    double size = 6 + 22 * std::min(1.0, t * 2), fade = 1 - t;
    d.fill([=](int x, int y) {
        // The sine makes nine rays around the centre, whose reach varies between half and all of
        // size.
        double u = x + 0.5 - 32, v = y + 0.5 - 32, off = std::hypot(u, v),
               ray = 0.75 + 0.25 * std::sin(std::atan2(v, u) * 9 + t * 5);
        // off is below size here, so the shade goes from 7 in the centre down to 5 at the rim.
        return off < size * ray ? pixel(LAMP, 7 - int(3 * off / size), int(255 * fade)) : Pixel{};
    });
}

const Recipe RECIPE([](Album& album) {
    album.picture("crypt", 72, 72, crypt);
    album.sheet("skeleton", 40, 42).animation("default", 10, 5).draw(skeleton);
    album.sheet("pumpkin", 24, 22).animation("default", 10, 9).draw(pumpkin);
    album.sheet("flash", 64, 64).animation("flash", 9, 14, Once).draw(flash);
});
} // namespace
