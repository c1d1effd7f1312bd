// A hammer's head on its slide, in four sizes, and the sparks where two of them meet. In the second row of
// pictures, for level and upright parts of the hull, the head strikes to the left. The first row, for slopes,
// is painted turned by 45 degrees, as pictures that the game rotates get ragged edges.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int HEAD_SIZE = 64, SPARKS_WIDTH = 96, SPARKS_HEIGHT = 64;

void head(Drawing& d, int size, double turn) {
    auto at = [c = std::cos(turn), s = std::sin(turn)](double x, double y, double z = 0) {
        return Vec3{HEAD_SIZE / 2.0 + x * c - y * s, HEAD_SIZE / 2.0 + x * s + y * c, z};
    };
    auto block = [&](double from, double to, double high, double z, double bevel, Ink ink) {
        d.slab({at(from, -high), at(to, -high), at(to, high), at(from, high)}, z, bevel, ink);
    };
    double face = size < 2 ? -3.5 : -7, rail = size < 2 ? 11 : 14; // x of the striking face; y of the rail
    double high = 6.0 + size * 1.8, end = face + 14 + size * 3.5, neck = (face + end) / 2 + 1;
    d.capsule(at(neck, 0), at(neck + 3, rail), 2.6 + size * 0.4, 3 + size * 0.4, {BRASS, -0.04, 0.4});
    d.capsule(at(neck - 5, rail, 2), at(neck + 9, rail, 2), 2.2, 2.2, {PLATE, 0, 0.4});
    block(face + 3, end - 2, high - 1.5, 4, 2, {size < 3 ? STEEL : PLATE, -0.04, 0.5});
    block(face, face + 4.5, high, 6, 1.5, {STEEL, 0.14, 0.7});
    block(end - 3.5, end, high - 0.5, 6, 1.2, {STEEL, 0.02, 0.6});
    for (int band = 0; band < size; ++band) {
        double x = face + 7 + band * 3.4;
        block(x, x + 1.8, high - 0.6, 7, 0.6, {size > 2 ? LAMP : TRIM, 0.08, 0.5});
    }
}

void sparks(Drawing& d, double t) {
    double fade = 1 - t;
    Vec3 middle{SPARKS_WIDTH / 2.0, SPARKS_HEIGHT / 2.0, 0};
    if (t < 0.5) d.ball(middle, {9 * (0.5 - t) * 2 + 2, 20 * (0.5 - t) * 2 + 2, 2}, {BONE, 0.4, 0, true});
    for (int i = 0; i < 14; ++i) {
        double angle = i * 2 * std::numbers::pi / 14 + 0.2 * (i % 3);
        double far = (14 + 7 * (i % 4)) * std::sqrt(t + 0.05);
        Vec3 way{std::cos(angle) * 1.4, std::sin(angle) * 0.9, 0};
        d.capsule(middle + way * far, middle + way * (far + 7 * fade), 1.5 * fade + 0.2, 0.4,
                  {i % 3 ? LAMP : BONE, 0.3, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    album.sheet("head", HEAD_SIZE, HEAD_SIZE).grid(4, 2, [](Drawing& d, int column, int row) {
        head(d, column, row == 0 ? std::numbers::pi / 4 : 0);
    });
    auto& sheet = album.sheet("sparks", SPARKS_WIDTH, SPARKS_HEIGHT);
    sheet.animation("idle", 1).draw([](Drawing&, double) {});
    sheet.animation("clash", 8, 20, Once).draw([](Drawing& d, double t) {
        t < 0.87 ? sparks(d, t) : void();
    });
});
} // namespace
