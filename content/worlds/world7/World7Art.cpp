// The land above the clouds: meadows on floating rocks, with waterfalls.
#include "content/worlds/Land.h"
using namespace land;

namespace {
// Paints the land above the clouds, nearly all of it pixel by pixel. island() gives a piece of
// meadow or rock and bank() a piece of cloud; both return an empty pixel outside their shape, so
// the recipe can try one thing after another from front to back. trees() draws capsules and balls
// instead, and the flowers are single dots. The last picture is a cloud that lets the land show
// through, by way of the alpha of its pixels.
struct Island {
    double x, y, half, deep; // middle of the meadow, half its width, depth of the rock
    // Moves the places where the noise is read, so that each rock gets its own shape.
    int number;
};
// Far rocks use HAZE for both parts. island() looks for that and makes their turf lighter by 0.22,
// where other grass is darker than the rock by 0.06.
struct Look {
    Material rock, grass;
    double light;
};

// A floating rock: a flat meadow above, and a ragged underside.
Pixel island(const Island& i, const Look& look, double u, int x, int y) {
    double share = std::abs(u) / i.half;
    // Must come before pow below, which has no real result for a negative 1 - share.
    if (share > 1) return {};
    // The meadow is slightly domed: a half width of 122 lifts its middle by about 8.5 pixels.
    double top = i.y - (1 - share * share) * i.half * 0.07 - noise(u / 9 + i.number * 13, 1, 701) * 3,
           down = y - top;
    double spikes = 0.55 + noise(u / 8 + i.number * 17, 2, 702) * 0.5 + noise(u / 3.5, i.number, 703) * 0.2;
    // The rock thins out towards both ends but keeps 3 rows there, so the meadow does not end in
    // nothing.
    double bottom = i.deep * std::pow(1 - share, 0.72) * spikes + 3;
    if (down < 0 || down > bottom) return {};
    double turf = 2 + noise(u / 4, i.number, 704) * 4;
    if (down < turf)
        return lit(look.grass, look.light + (look.grass == HAZE ? 0.22 : -0.06) + (down < 1.3 ? 0.16 : 0), x,
                   y);
    // The light comes from the difference between two places 4 pixels apart, so the rock seems to
    // have folds. The inner u hides the outer one.
    auto face = [&](double u) { return noise(u / 7 + i.number * 11, down / 26, 705); };
    return lit(look.rock,
               look.light - u / i.half * 0.12 + (face(u + 2) - face(u - 2)) * 0.6 -
                   down / (i.deep + 1) * 0.12,
               x, y);
}

// Clouds with white tops.
Pixel bank(int row, double top, double swing, double light, int x, int y) {
    // The parameter hides the function of the same name, hence land::row. It is also an index here
    // and must be 0, 1 or 2.
    static const std::vector<Stand> PUFFS[] = {land::row(26, 711, 1), land::row(31, 712, 1),
                                               land::row(36, 713, 1)};
    double down = y - heaped(PUFFS[row], 12, 32, x, top - wave(x, 5, 712 + row) * swing);
    if (down < 0) return {};
    // Adding down to x slants the folds.
    double fold = wave(x + down, y, 44, 12, 713 + row);
    // The top is brightest. The loss grows quickly at first and stops at 0.3, which it reaches
    // after 36 rows.
    return lit(HAZE, light + 0.26 - std::min(0.3, std::sqrt(down) * 0.05) + (fold - 0.5) * 0.16, x, y);
}

// Trees that all bend in the same direction.
void trees(Drawing& d) {
    d.outlined = false;
    for (const Stand& tree : row(15, 721, 1)) {
        double high = 15 + tree.size * 20, foot = d.height - 16;
        if (tree.x < 50 || tree.x > WIDTH - 50) continue;
        // The lower half moves right by 0.12 of the height and the upper half by another 0.43, so
        // the trunk bends more towards its top.
        Vec3 root{tree.x, foot, 0}, knee{tree.x + high * 0.12, foot - high * 0.5, 0},
            top{tree.x + high * 0.55, foot - high, 0};
        d.capsule(root, knee, 1.8, 1.3, {EARTH, -0.1}), d.capsule(knee, top, 1.3, 0.9, {EARTH, -0.1});
        for (int leaf = 0; leaf < 4; ++leaf) {
            double along = leaf / 3.0, size = high * (0.26 - along * 0.04);
            // The four balls run from 0.24 of the height left of the top to 0.71 right of it and
            // grow smaller, so the crown streams away to the right.
            d.ball(top + Vec3{(along - 0.25) * high * 0.95, (grain(tree.number, leaf, 722) - 0.6) * 5,
                              2.0 - leaf},
                   {size * 1.25, size * 0.62, 5}, {MOSS, -0.22});
        }
    }
}

const Recipe RECIPE([](Album& album) {
    layer(album, "far", 180, [](int x, int y) {
        constexpr Island ISLANDS[] = {{180, 66, 44, 44, 1}, {470, 104, 34, 30, 2}, {760, 44, 30, 34, 3},
                                      {930, 96, 52, 46, 4}, {1150, 30, 24, 26, 5}, {330, 24, 15, 16, 6},
                                      {640, 118, 20, 16, 7}};
        // The clouds come first and hide whatever hangs down behind them.
        if (Pixel cloud = bank(0, 162, 10, 0.58, x, y); cloud.alpha) return cloud;
        for (auto& i : ISLANDS)
            if (Pixel seen = island(i, {HAZE, HAZE, 0.40}, from(i.x, x), x, y); seen.alpha) return seen;
        return Pixel{};
    });
    album.picture("landmark", 420, 140, [](Drawing& d) {
        d.fill([](int x, int y) {
            constexpr Island ROCK{200, 42, 122, 78, 8}, SMALL{364, 74, 34, 34, 9};
            // The middle of the waterfall sways by less than a pixel.
            double fall = std::abs(x - 268 - std::sin(y / 13.0) * 0.8);
            // Tested before the rock, so the water runs down over it and on below its underside.
            // It narrows slowly, and from row 70 on it loses 3 of its alpha per row.
            if (y > 38 && fall < 3.4 - y * 0.008)
                return pixel(GLASS, grain(x, (y + x * 7) / 6, 731) > 0.5 ? 5 : 4,
                             235 - std::max(0, y - 70) * 3);
            // A ring around the point 158, 38, stretched upwards. Rows from 40 on are left out, so
            // only the arch remains, with its feet in the meadow.
            double door = std::hypot((x - 158) / 9.0, (y - 38) / 22.0); // a gate without a building
            if (y < 40 && door < 1.35 && door > 0.8) return lit(EARTH, 0.66 - (x - 158) * 0.016, x, y);
            if (Pixel seen = island(ROCK, {EARTH, MOSS, 0.50}, x - ROCK.x, x, y); seen.alpha) return seen;
            return island(SMALL, {EARTH, MOSS, 0.52}, x - SMALL.x, x, y);
        });
    });
    layer(album, "middle", 140, [](int x, int y) {
        // The lower and darker bank is in front, so it is asked first.
        if (Pixel front = bank(2, 122, 12, 0.34, x, y); front.alpha) return front;
        return bank(1, 96, 22, 0.48, x, y);
    });
    album.picture("near", WIDTH, 100, [](Drawing& d) {
        trees(d);
        d.fill([](int x, int y) {
            double edge = 80 - wave(x, 6, 741) * 14 - wave(x, 28, 742) * 4, down = y - edge;
            if (down < 0) return Pixel{};
            // The turf has a ragged lower edge, 5 rows deep or more. Earth follows below it.
            if (down < 5 + wave(x, 180, 743) * 6)
                return lit(MOSS, 0.34 + (down < 1.4 ? 0.2 : 0) - down * 0.012, x, y);
            return lit(EARTH, 0.34 + (wave(x, y, 110, 8, 744) - 0.5) * 0.3, x, y);
        });
    });
    album.picture("ground", WIDTH, 40, [](Drawing& d) {
        d.fill([](int x, int y) { return ground({MOSS, EARTH, 5, 0.62, 7, 1}, x, y); });
        for (const Stand& flower : row(46, 751, 1)) {
            int x = int(flower.x) % (WIDTH - 2), high = 3 + flower.number % 3;
            for (int up = 0; up < high; ++up) d.dot(x, 8 - up, MOSS, 4);
            // The same remainder sets height and colour, so flowers in FRUIT are always the
            // shortest, with 3 dots of stem.
            d.dot(x, 8 - high, flower.number % 3 ? BONE : FRUIT, 6);
        }
    });
    // A cloud that drifts in front of the meadows.
    album.picture("drift", 1300, 46, [](Drawing& d) {
        d.fill([&](int x, int y) {
            // Large shapes and small ones. 13 and 52 steps fit the width of 1300 and are also the
            // last arguments of noise, so keep each pair equal.
            auto mass = [](double x, double y) {
                return noise(x * 13 / 1300, y / 15, 761, 13) * 0.62 +
                       noise(x * 52 / 1300, y / 6, 762, 52) * 0.3;
            };
            // The root is 0 on row 0 and 1 on row 23, which thins the cloud above and below. In a
            // picture 46 high it never gets a negative number.
            double over = mass(x, y) * std::sqrt(1 - std::abs(y / 23.0 - 1)) - 0.42;
            // Darker where the cloud is thicker 4 rows higher up. A mass of 0.5 on row 23 gives an
            // alpha of 50 + 56 = 106, and the limit of 150 keeps the thickest parts from hiding
            // the land.
            return over < 0 ? Pixel{}
                            : pixel(HAZE, mass(x, y - 4) > mass(x, y) ? 5 : 7,
                                    std::min(150, 50 + int(over * 700)));
        });
    });
});
} // namespace
