// Five eyes in the rock. Each has a white background, a moving pupil, and lids in front.
#include "art/Album.h"
#include <cmath>

namespace {
struct Look {
    double width, height, lid; // size of the opening; how far the upper lid hangs down
    Material iris;
};
constexpr Look LOOKS[5] = {{8, 5.5, 0, FIRE},
                           {6.5, 6.5, 1.5, BEACON},
                           {9, 4, 0.5, DANGER},
                           {5.5, 5.5, 0, CORE},
                           {7.5, 6, 2.5, SAND}};

bool isOpen(const Look& look, double x, double y) { // whether a pixel lies between the lids
    double share = std::fabs(x - 12) / look.width;
    double half = look.height * (1 - share * share);
    return share < 1 && y - 12 < half && y - 12 > -half + look.lid;
}

void eye(Drawing& d, int column, int) {
    const Look& look = LOOKS[column % 5];
    if (column < 5)
        d.ball({12, 12, 0}, {look.width + 1, look.height + 1.5, 3}, {BONE, 0.05, 0.2});
    else if (column < 10) {
        double size = std::min(look.height, 4.2);
        d.outlined = false;
        d.ball({12, 12, 4}, {size * 0.8, size * 0.8, 1}, {look.iris, 0.12, 0, true});
        for (int y = -2; y <= 2; ++y) d.dot(12, 12 + y, look.iris, 0), d.dot(11, 12 + y, look.iris, 0);
        d.dot(10, 10, BONE, 7);
    } else
        d.fill([&](int x, int y) { // folds of rock around the eye
            double px = x + 0.5, py = y + 0.5;
            double away = std::hypot((px - 12) / (look.width + 3), (py - 12) / (look.height + 3.5));
            if (isOpen(look, px, py) || away > 1 + 0.12 * noise(x / 2.0, y / 2.0, column)) return Pixel();
            bool isLid = isOpen({look.width + 1.5, look.height + 1.8, look.lid - 1.8, look.iris}, px, py);
            int tone = isLid ? (py < 12 ? 6 : 3) : (py < 12 ? 4 : 3) - int(away * 2 + weave(x, y) * 0.8);
            return pixel(ROCK, std::max(tone, 1));
        });
}

const Recipe RECIPE([](Album& album) { album.sheet("followeye", 24, 24).grid(15, 1, eye); });
} // namespace
