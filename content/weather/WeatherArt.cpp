// Pictures of the weather, such as rain and fog. All of them are partly transparent.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
// The widths must stay multiples of the noise cells of 16, 64 and 128 pixels used below. Otherwise
// the whole-number divisions drop a remainder and the edges no longer match.
constexpr int FOG_WIDTH = 512, FOG_HEIGHT = 96, DUST_WIDTH = 512, DUST_HEIGHT = 300;

// Fog that is thick at the ground and ragged above. Its left and right edges match, so that it can be
// repeated.
Pixel bank(int x, int y) {
    // Despite its name, this is 0 in the top row and almost 1 at the ground.
    double high = double(y) / FOG_HEIGHT;
    // The last argument is the number of cells across, here 512 / 64 = 8 and 512 / 16 = 32, after
    // which the noise repeats.
    double rags = noise(x / 64.0, y / 18.0, 5, FOG_WIDTH / 64) * 0.65 +
                  noise(x / 16.0, y / 7.0, 6, FOG_WIDTH / 16) * 0.35;
    // The term with high lets more noise pass the limit of 0.62 towards the ground, and the last
    // factor fades out the lowest seventh.
    double thick = std::clamp((rags - 0.62 + high * 0.8) * 1.8, 0.0, 1.0) * std::min(1.0, (1 - high) * 7);
    // Thickness is cut into a few steps, with weave breaking up the borders between them. Five
    // steps give tone 7 and alpha 210.
    int steps = int(thick * 5 + weave(x, y) * 0.6);
    return steps <= 0 ? Pixel{} : pixel(HAZE, 6 + steps / 4, 42 * steps);
}
// Dust in the wind: long streaks, denser near the ground.
Pixel dust(int x, int y) {
    double high = double(y) / DUST_HEIGHT;
    // Cells 64 wide and 4 high stretch the noise into streaks.
    double streak = noise(x / 64.0, y / 4.0, 11, DUST_WIDTH / 64) * 0.6 +
                    noise(x / 128.0, y / 40.0, 12, DUST_WIDTH / 128) * 0.4;
    // The last factor fades out the upper quarter, so that the picture has no hard top edge.
    double thick = std::clamp((streak - 0.62 + high * 0.3) * 2.4, 0.0, 1.0) * std::min(1.0, high * 4);
    int steps = int(thick * 4 + weave(x, y) * 0.5);
    return steps <= 0 ? Pixel{} : pixel(SAND, 3 + steps, 20 * steps);
}
void tornado(Drawing& d, double t) {
    constexpr double TURN = 2 * std::numbers::pi;
    d.fill([&](int x, int y) {
        // Here high is 1 at the top. Half the width grows from 3 pixels at the foot to 30 at the
        // top.
        double high = 1 - double(y) / d.height, wide = 3 + 27 * high * high;
        // Only the lower part sways, by up to 4 pixels at the foot. The sway makes one full turn
        // while t runs from 0 to 1, so the animation closes.
        double middle = d.width / 2.0 + std::sin(high * 5 + t * TURN) * 4 * (1 - high);
        double across = (x + 0.5 - middle) / wide;
        if (std::abs(across) > 1) return Pixel{};
        // asin treats the position across as an angle around a column, which crowds the bands at
        // its edges; it needs the check above, as it is undefined beyond 1. t * 2 adds one full
        // wave per loop, so this closes too.
        double band = std::sin((high * 9 + std::asin(across) / 2.2 + t * 2) * TURN / 2);
        int tone = 3 + int(band * 1.4 + weave(x, y)) - int(std::abs(across) * 2);
        return pixel(EARTH, std::max(tone, 1), int(170 * std::min(1.0, (1 - high) * 5)));
    });
}
void disc(Drawing& d, Material material, int tone, int alpha) {
    double middle = (d.width - 1) / 2.0;
    d.fill([&](int x, int y) {
        // The extra 0.6 keeps the outermost pixels in the middle row inside the disc. Alpha falls
        // to a fifth at the rim, such as from 90 to 18.
        double far = std::hypot(x - middle, y - (d.height - 1) / 2.0) / (middle + 0.6);
        return far > 1 ? Pixel{} : pixel(material, tone, int(alpha * (1 - far * far * 0.8)));
    });
}

struct Size {
    int wide, high;
};
// Scatters marks of one size, each in a square of its own, so that they don't overlap. The squares are chosen
// so that marks don't form rows.
void strew(Drawing& d, int count, int seed, Size size,
           const std::function<void(int x, int y, int which)>& mark) {
    constexpr int SQUARES_ACROSS = 3, STRIDE = 4;
    int wide = d.width / SQUARES_ACROSS, high = d.height / SQUARES_ACROSS;
    for (int i = 0; i < count; ++i) {
        // Steps of 4 through nine squares give 0, 4, 8, 3, 7, 2, 6, 1, 5. As 4 and 9 share no
        // divisor, nine marks use each square once; a tenth would return to the first.
        int square = i * STRIDE % (SQUARES_ACROSS * SQUARES_ACROSS);
        // The shift is scaled by the room left in the square, so size must cover the whole mark or
        // neighbours could touch.
        mark(square % SQUARES_ACROSS * wide + int(grain(i, 1, seed) * (wide - size.wide)),
             square / SQUARES_ACROSS * high + int(grain(i, 2, seed) * (high - size.high)), i);
    }
}

const Recipe RECIPE([](Album& album) {
    // Each picture contains nine raindrops, so a few hundred pictures fill the sky.
    album.picture("drop", 88, 96, [](Drawing& d) {
        strew(d, 9, 21, {6, 17}, [&](int x, int y, int which) {
            // Drops are 11, 14 or 17 pixels long, and 17 is the height given to strew. They lean
            // one pixel to the left every four rows and grow denser downwards.
            int length = 11 + which % 3 * 3;
            for (int i = 0; i < length; ++i)
                d.dot(x + 4 - i / 4, y + i, pixel(WATER, 5 + which % 2, 50 + i * 10));
        });
    });
    album.picture("acid", 84, 84, [](Drawing& d) {
        strew(d, 7, 22, {4, 7}, [&](int x, int y, int) {
            // The first three rows are one pixel wide and the other four are three wide, which
            // makes a drop with a thin tail.
            for (int i = 0; i < 7; ++i)
                for (int side = i > 2 ? -1 : 0; side <= (i > 2 ? 1 : 0); ++side)
                    d.dot(x + 2 + side, y + i, pixel(SLIME, side < 0 && i == 4 ? 7 : 5, i < 2 ? 90 : 170));
        });
    });
    album.picture("steam", 13, 9, [](Drawing& d) { disc(d, SLIME, 6, 90); });
    album.picture("flake", 72, 72, [](Drawing& d) {
        strew(d, 9, 23, {3, 3}, [&](int x, int y, int which) {
            // Odd cells of the 3 by 3 square form a cross. Every second flake also gets faint
            // corners.
            for (int i = 0; i < 9; ++i)
                if (i % 2 || which % 2)
                    d.dot(x + i % 3, y + i / 3, pixel(BONE, 7, i % 2 || i == 4 ? 225 : 80));
            d.dot(x + 1, y + 1, BONE, 7);
        });
    });
    album.picture("flakefar", 60, 60, [](Drawing& d) {
        strew(d, 9, 24, {1, 1}, [&](int x, int y, int) { d.dot(x, y, pixel(BONE, 6, 190)); });
    });
    album.picture("mote", 60, 60, [](Drawing& d) {
        strew(d, 6, 25, {5, 5}, [&](int x, int y, int which) {
            for (int i = 0; i < 25; ++i) {
                double far = std::hypot(i % 5 - 2, i / 5 - 2);
                // Leaves out just the four corners of the 5 by 5 square, which are 2.83 from the
                // middle.
                if (far < 2.6) d.dot(x + i % 5, y + i / 5, pixel(BEACON, 6, int(235 - far * 75)));
            }
            d.dot(x + 2, y + 2, BEACON, which % 2 ? 7 : 6);
        });
    });
    album.picture("meteor", 46, 5, [](Drawing& d) {
        d.fill([](int x, int y) {
            // The meteor's head is on the right, where all five rows are filled; at the left end
            // only the middle row is. Squaring along makes the tail fade quickly, to alpha 63
            // halfway.
            double along = x / 45.0, wide = 0.4 + along * 2.1;
            if (std::abs(y - 2) > wide) return Pixel{};
            return pixel(FIRE, 2 + int(along * 5.6) - std::abs(y - 2) / 2, int(255 * along * along));
        });
    });
    album.picture("bank", FOG_WIDTH, FOG_HEIGHT, [](Drawing& d) { d.fill(bank); });
    album.picture("dust", DUST_WIDTH, DUST_HEIGHT, [](Drawing& d) { d.fill(dust); });
    album.sheet("tornado", 66, 130).animation("turn", 8, 12).draw(tornado);
});
} // namespace
