/*
 * Builds a picture from lit solids and flat pixels. Each form goes through cover(), which stores
 * its ink and offers the subpixels around it to a small function; that one works out height and
 * normal, and lay() keeps the result if nothing higher is there. develop() reduces the subpixels
 * to one spot for each pixel, then adds shadows, creases, dithering and outlines, and puts the
 * flat pixels on top. The textures at the end depend on nothing but their arguments.
 */
#include "art/Drawing.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace {
// Each pixel has 4 x 4 subpixels, so that a form keeps its shape when it moves by less than a pixel.
constexpr int SUBPIXELS = 4;
// Ambient and sun add up to 0.94 at most, so a form reaches the glint at 1 only with gloss or a
// raised `bright`.
constexpr double AMBIENT = 0.2, SUN = 0.74, CAST_SHADOW = 0.16;
constexpr double CREASE_DEPTH = 1.6; // a form that stands out further gets a dark line at its foot

const Vec3 LIGHT = Vec3{-0.5, -0.68, 0.62}.unit(), HALF = (LIGHT + Vec3{0, 0, 1}).unit();

// Leaves out the first and the last tone, which are for outline and glint: with 8 tones, 0 gives
// tone 1, 0.5 gives 4, and anything from 0.999 up gives 6.
int toneOf(double bright, int tones) { return 1 + int(std::clamp(bright, 0.0, 0.999) * (tones - 2)); }
} // namespace

// The lower limit keeps a zero vector at zero instead of dividing by zero.
Vec3 Vec3::unit() const { return *this * (1 / std::max(std::sqrt(dot(*this)), 1e-9)); }

// Calls `paint` for the subpixels in the box around a and b, widened by `reach` on all sides and
// cut to the picture. The box is only a rough choice; `paint` itself must reject points outside
// the form.
template <class Paint> void Drawing::cover(Vec3 a, Vec3 b, double reach, Ink ink, Paint paint) {
    if (samples.empty()) samples.resize(size_t(width * height) * SUBPIXELS * SUBPIXELS);
    // Comes before the loop, as lay() takes the last ink as the current one. The list starts with
    // an unused ink, so the first form has number 1 and 0 can mean that nothing is there.
    forms.push_back(ink);
    // One more subpixel on either side makes up for the rounding to int.
    auto from = [&](double v) { return std::max(0, int((v - reach) * SUBPIXELS) - 1); };
    auto to = [&](double v, int size) {
        return std::min(size * SUBPIXELS - 1, int((v + reach) * SUBPIXELS) + 1);
    };
    int left = from(std::min(a.x, b.x)), right = to(std::max(a.x, b.x), width);
    int high = std::max(from(std::min(a.y, b.y)), int(top * SUBPIXELS));
    // The minimum is taken in doubles, because the default `bottom` of 1e9 times 4 doesn't fit an
    // int. A bottom of 10 ends at subpixel row 39, the last one of pixel row 9.
    int low = int(std::min(to(std::max(a.y, b.y), height) * 1.0, bottom * SUBPIXELS - 1));
    for (int y = high; y <= low; ++y)
        for (int x = left; x <= right; ++x)
            paint((x + 0.5) / SUBPIXELS, (y + 0.5) / SUBPIXELS, samples[size_t(y * width * SUBPIXELS + x)]);
}

void Drawing::lay(Sample& sample, double z, Vec3 normal) {
    // At equal height the later form wins, so the order of the calls matters for forms that touch.
    if (z < sample.z) return;
    const Ink& ink = forms.back();
    Vec3 n = normal.unit();
    double light = AMBIENT + SUN * std::max(0.0, n.dot(LIGHT)) + ink.bright;
    light += ink.gloss * std::pow(std::max(0.0, n.dot(HALF)), 20);
    // A glowing form ignores its normal: with `bright` at 0 it has light 0.7 everywhere, which is
    // tone 5 of 8.
    sample = {z, ink.glows ? 0.7 + ink.bright : light, int(forms.size()) - 1};
}

// Turns each point back into the ellipse's own axes, where u and v run from -1 to 1, and solves
// the ellipsoid for the height that remains.
void Drawing::ball(Vec3 centre, Vec3 radius, Ink ink, double turn) {
    double c = std::cos(turn), s = std::sin(turn);
    cover(centre, centre, std::max(radius.x, radius.y), ink, [&](double x, double y, Sample& sample) {
        double u = ((x - centre.x) * c + (y - centre.y) * s) / radius.x;
        double v = ((y - centre.y) * c - (x - centre.x) * s) / radius.y;
        double rest = 1 - u * u - v * v;
        if (rest < 0) return;
        double up = std::sqrt(rest);
        // The normal of an ellipsoid is each coordinate divided by its radius once more. It is
        // then turned forward again, as the light is fixed to the picture and not to the form.
        Vec3 n{u / radius.x, v / radius.y, up / radius.z};
        lay(sample, centre.z + up * radius.z, {n.x * c - n.y * s, n.x * s + n.y * c, n.z});
    });
}

void Drawing::capsule(Vec3 from, Vec3 to, double startRadius, double endRadius, Ink ink) {
    Vec3 axis = to - from;
    // Only x and y count for the length, since the nearest point of the axis is sought as seen by
    // the viewer. If both ends coincide there, `along` is 0 and a ball around `from` remains.
    double length2 = std::max(axis.x * axis.x + axis.y * axis.y, 1e-9);
    cover(from, to, std::max(startRadius, endRadius), ink, [&](double x, double y, Sample& sample) {
        double along = std::clamp(((x - from.x) * axis.x + (y - from.y) * axis.y) / length2, 0.0, 1.0);
        Vec3 centre = from + axis * along;
        double radius = startRadius + (endRadius - startRadius) * along;
        double dx = x - centre.x, dy = y - centre.y, rest = radius * radius - dx * dx - dy * dy;
        if (rest >= 0) lay(sample, centre.z + std::sqrt(rest), {dx, dy, std::sqrt(rest)});
    });
}

void Drawing::ring(Vec3 centre, Vec3 radius, double thick, Ink ink, double from, double to) {
    cover(centre, centre, std::max(radius.x, radius.y) + thick, ink, [&](double x, double y, Sample& sample) {
        double angle = std::atan2((y - centre.y) / radius.y, (x - centre.x) / radius.x);
        // Adding four whole turns keeps the value positive for fmod, as long as `from` is no more
        // than 7 pi. The default span of 6.3 is a little more than a full turn, so it cuts nothing
        // out.
        double past = std::fmod(angle - from + 8 * std::numbers::pi, 2 * std::numbers::pi);
        if (past > to - from) return;
        double dx = x - centre.x - std::cos(angle) * radius.x, dy = y - centre.y - std::sin(angle) * radius.y;
        double rest = thick * thick - dx * dx - dy * dy;
        if (rest >= 0) lay(sample, centre.z + std::sqrt(rest), {dx, dy, std::sqrt(rest)});
    });
}

// Needs at least one corner. The z of the corners plays no part; the plate lies at height `z`.
void Drawing::slab(const std::vector<Vec3>& corners, double z, double bevel, Ink ink, Vec3 facing) {
    Vec3 low = corners[0], high = corners[0];
    for (Vec3 p : corners) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    cover(low, high, 0, ink, [&](double x, double y, Sample& sample) {
        bool inside = false;
        double nearest = 1e9;
        Vec3 outward;
        for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
            Vec3 a = corners[j], b = corners[i], side = b - a;
            // A point is inside if a line to its right crosses an odd number of sides. Comparing
            // with > at both ends counts a shared corner once and skips level sides, for which
            // side.y would be a zero divisor.
            if ((a.y > y) != (b.y > y) && x < side.x * (y - a.y) / side.y + a.x) inside = !inside;
            double length2 = std::max(side.x * side.x + side.y * side.y, 1e-9);
            double along = ((x - a.x) * side.x + (y - a.y) * side.y) / length2;
            Vec3 foot = a + side * std::clamp(along, 0.0, 1.0);
            double distance = std::hypot(x - foot.x, y - foot.y);
            if (distance < nearest) nearest = distance, outward = Vec3{foot.x - x, foot.y - y, 0}.unit();
        }
        if (!inside) return;
        // 1 at the rim and 0 from `bevel` inward: half a pixel from the rim with a bevel of 2
        // gives 0.75. The surface then lies 0.75 lower and its normal leans outward by 0.9.
        double edge = bevel > 0 ? std::max(0.0, 1 - nearest / bevel) : 0;
        lay(sample, z - edge, facing.unit() + outward * (1.2 * edge));
    });
}

void Drawing::dot(int x, int y, Pixel pixel) {
    // Points outside the picture are dropped, so callers may draw across the edge. A pixel with
    // alpha 0 takes an earlier flat pixel away again.
    if (x >= 0 && y >= 0 && x < width && y < height) flat[size_t(y * width + x)] = pixel;
}

void Drawing::shade(int x, int y, Material material, double bright, double mix) {
    // The pattern moves the value by less than half a tone at a `mix` of 1. With 8 tones a
    // `bright` of 0.5 thus gives a mixture of tones 3 and 4.
    dot(x, y, material, toneOf(bright + weave(x, y) * mix / (material.tones - 2), material.tones));
}

void Drawing::fill(const std::function<Pixel(int, int)>& paint) {
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (Pixel p = paint(x, y); p.alpha) dot(x, y, p);
}

void Drawing::stamp(int x, int y, Material material, std::initializer_list<std::string_view> rows) {
    for (std::string_view row : rows) {
        for (int i = 0; i < int(row.size()); ++i)
            if (char c = row[size_t(i)]; c >= '0' && c <= '7') dot(x + i, y, material, c - '0');
        ++y;
    }
}

// Each pixel shows the form that covers most of it, with the mean light of that form. A pixel that is less
// than half covered stays transparent. The area of a glowing form counts double.
std::vector<Drawing::Spot> Drawing::settle() const {
    std::vector<Spot> spots(size_t(width * height));
    if (samples.empty()) return spots;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            std::array<const Sample*, SUBPIXELS * SUBPIXELS> here;
            for (int i = 0; i < SUBPIXELS * SUBPIXELS; ++i)
                here[size_t(i)] = &samples[size_t((y * SUBPIXELS + i / SUBPIXELS) * width * SUBPIXELS +
                                                  x * SUBPIXELS + i % SUBPIXELS)];
            int covered = 0, most = 0;
            Spot& spot = spots[size_t(y * width + x)];
            for (const Sample* sample : here) {
                if (!sample->form) continue;
                ++covered;
                int share = 0;
                double z = 0, light = 0;
                for (const Sample* other : here)
                    if (other->form == sample->form) ++share, z += other->z, light += other->light;
                // Four subpixels of a glowing form weigh 8, which is enough to keep the pixel
                // below; a plain form with six is dropped.
                int weight = forms[size_t(sample->form)].glows ? share * 2 : share;
                if (weight > most) most = weight, spot = {z / share, light / share, sample->form};
            }
            // Both conditions must hold, so several small forms that together cover half of the
            // pixel keep it visible too.
            if (covered * 2 < SUBPIXELS * SUBPIXELS && most < SUBPIXELS * SUBPIXELS / 2) spot = {};
        }
    return spots;
}

// Flat pixels come first, then forms, then outlines on pixels that have neither. Neighbours are
// read from the settled spots and not from the picture, so the order of the loop has no influence.
std::vector<Pixel> Drawing::develop() const {
    std::vector<Spot> spots = settle();
    std::vector<Pixel> picture(spots.size());
    static const Spot NOTHING;
    // Outside the picture there is nothing, so its edge casts no shadow and makes no crease.
    auto at = [&](int x, int y) -> const Spot& {
        return x < 0 || y < 0 || x >= width || y >= height ? NOTHING : spots[size_t(y * width + x)];
    };
    auto above = [&](int x, int y, const Spot& spot, double by) { // true if another form rises over this one
        const Spot& other = at(x, y);
        return other.form && other.form != spot.form && other.z > spot.z + by &&
               !forms[size_t(other.form)].glows;
    };
    constexpr std::pair<int, int> SIDES[] = {{0, -1}, {-1, 0}, {1, 0}, {0, 1}};

    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Pixel& pixel = picture[size_t(y * width + x)];
            const Spot& spot = at(x, y);
            if (flat[size_t(y * width + x)].alpha) {
                pixel = flat[size_t(y * width + x)];
            } else if (spot.form) {
                const Ink& ink = forms[size_t(spot.form)];
                double light = spot.light;
                bool crease = false;
                if (!ink.glows) {
                    // The light comes from the upper left, so forms are sought there. One must
                    // stand more than 1 higher at one pixel's distance and more than 2 at two;
                    // both together take 0.16 + 0.08 from the light.
                    for (int k = 1; k <= 2; ++k)
                        if (above(x - k, y - k, spot, k)) light -= CAST_SHADOW / k;
                    for (auto [dx, dy] : SIDES) crease |= above(x + dx, y + dy, spot, CREASE_DEPTH);
                }
                int tones = ink.material.tones;
                // Light of 1 or more goes straight to the glint, as toneOf() can't return it.
                int tone = light >= 1 ? tones - 1 : toneOf(light + weave(x, y) * dither / (tones - 2), tones);
                pixel = ::pixel(ink.material, crease ? std::max(0, tone - 2) : tone);
            } else if (outlined) { // the outline has the darkest tone of the form beside it
                // Of several neighbours the highest one gives the colour. Without one that doesn't
                // glow, the pixel stays transparent.
                double highest = -1e9;
                for (auto [dx, dy] : SIDES)
                    if (const Spot& near = at(x + dx, y + dy);
                        near.form && near.z > highest && !forms[size_t(near.form)].glows)
                        highest = near.z, pixel = ::pixel(forms[size_t(near.form)].material, 0);
            }
        }
    return picture;
}

double grain(int x, int y, int seed) {
    // Unsigned arithmetic wraps around by definition, which makes the result equal on all
    // machines.
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + uint32_t(seed) * 2246822519u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return double((h ^ (h >> 16)) & 0xffff) / 65535;
}

double noise(double x, double y, int seed) { return noise(x, y, seed, 0, 0); }

double noise(double x, double y, int seed, int periodX, int periodY) {
    int ix = int(std::floor(x)), iy = int(std::floor(y));
    double fx = x - ix, fy = y - iy;
    // Flattens the slope at the grid points, so that no edges show between cells: 0.25 becomes
    // 0.16, while 0, 0.5 and 1 stay.
    fx *= fx * (3 - 2 * fx), fy *= fy * (3 - 2 * fy);
    // The second remainder is for negative steps: -1 with a period of 4 becomes 3. A period of 0
    // means no repetition.
    auto wrap = [](int v, int period) { return period ? ((v % period) + period) % period : v; };
    auto at = [&](int dx, int dy) { return grain(wrap(ix + dx, periodX), wrap(iy + dy, periodY), seed); };
    return std::lerp(std::lerp(at(0, 0), at(1, 0), fx), std::lerp(at(0, 1), at(1, 1), fx), fy);
}

double weave(int x, int y) {
    static constexpr int ORDER[16] = {0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5};
    // The 16 steps have a mean of 0, so dithering leaves the average brightness of an area as it
    // is.
    return (ORDER[(y & 3) * 4 + (x & 3)] + 0.5) / 16 - 0.5;
}
