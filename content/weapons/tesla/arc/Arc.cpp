/*
 * Turns a row of points into a flickering band of triangles, and ends the node once its time is
 * over. The points must be set before the bolt enters the tree, as one kink per point is drawn
 * then. A frame first moves the points while the bolt is young, then advances `age`, then rebuilds
 * the triangles that `draw` hands to the canvas. A trail bolt differs in its movement, its flash
 * times and its ends without glow.
 */
#include "content/weapons/tesla/arc/Arc.h"
#include "engine/math/Easing.h"
#include "engine/scene/Program.h"

REGISTER(Arc, c) {}
REGISTER(ArcFollow, c) {}

namespace {
// Phases of a bolt's life, for a lifetime factor of 1.
constexpr double TWITCHING_SECONDS = 0.4, LIFETIME_SECONDS = 1.7, FADING_SECONDS = 1.6,
                 THINNING_SECONDS = 1.2, GLOW_FADING_SECONDS = 0.6;
constexpr double WIDTH = 2.6, FORK_WIDTH_STEP = 0.2; // pixels; forks are 5 to 8 steps wide
constexpr double MOST_KINK = 0.16;                   // as a share of the distance between two points
constexpr double CORE_WHITENESS = 0.85;
constexpr double GLOW_RADIUS = 5;
constexpr int OVER_ALL = 8; // drawn in front of everything, even roofs

Random& dice() { return Program::current->random; }
double left(double time, double seconds) { // how much is left of something that fades, from 1 to 0
    return 1 - eased(clamp(time / seconds, 0, 1), Easing::Quint, Way::Out);
}
} // namespace

void Arc::onEnter() {
    width = fork ? dice().whole(5, 8) * FORK_WIDTH_STEP : WIDTH;
    startSize = dice().real(0.7, 1.3), endSize = dice().real(0.7, 1.3);
    for (size_t i = 0; i < points.size(); ++i) kinks.push_back(float(dice().real(-MOST_KINK, MOST_KINK)));
    setDrawOrder(OVER_ALL);
    // Builds at once, so that `extent` and `draw` have data before the first frame.
    build();
}

void Arc::frame(double dt) {
    // A bolt with ends twitches for 0.4 seconds whatever its `ttlFactor`; a trail bolt with a
    // factor of 2 does so for 0.8.
    if (age <= TWITCHING_SECONDS * (hasEnds() ? 1 : ttlFactor)) twitch(dt);
    age += dt;
    if (age >= LIFETIME_SECONDS * ttlFactor) return free();
    build();
}

// Shakes the points, and moves them away from the straight line between both ends.
void Arc::twitch(double dt) {
    // Both ends stay put, so the bolt keeps touching its start and its target. A point beside the
    // line moves away from it at 20 to 40 pixels a second.
    for (size_t i = 1; i + 1 < points.size(); ++i) {
        double x = dice().real(-30, 30), y = dice().real(-10, 10);
        points[i] += Vec2(x, sign(points[i].y) * 30 + y) * dt;
    }
}

// Draws the bolt as a band with a white core. The band gets thinner toward the end of its life. Forks also
// get thinner toward their tips.
void Arc::build() {
    corners.clear(), indices.clear();
    if (points.size() < 2) return;
    // With the default flash and a factor of 1, the bolt is bright until 0.05, dark until 0.1,
    // then bright at half strength while it fades. `fading` is negative before that last phase. A
    // factor of 0 counts as the end of life, which avoids a division by zero.
    double time = ttlFactor > 0 ? age / ttlFactor : LIFETIME_SECONDS, fading = time - flash().light;
    bool dark = time >= flash().dark && fading < 0;
    Colour colour = dark ? darkColor : lightColor;
    double strength = alphaMod * (dark ? darkColorMod : fading < 0 ? 1 : 0.5 * left(fading, FADING_SECONDS));
    colour.a = float(colour.a * strength);
    Colour heart = dark ? colour : colour.lerp(Colour(1.2, 1.2, 1.2, colour.a), CORE_WHITENESS),
           rim = colour.withAlpha(colour.a * 0.75);
    double half = width / 2 * (fading < 0 ? 1 : 0.25 + 0.75 * left(fading, THINNING_SECONDS));

    covered = Rect::between(points[0], points[0]);
    size_t last = 2 * points.size() - 2;
    // Even numbers are the points, odd ones the kinked middles between them: 5 points give spots 0
    // to 8. With points 30 pixels apart, a middle lies up to 4.8 pixels off the line.
    auto spot = [this](size_t i) {
        Vec2 here = points[i / 2];
        if (i % 2 == 0) return here;
        Vec2 way = points[i / 2 + 1] - here;
        return here + way * 0.5 + way.orthogonal() * kinks[i / 2];
    };
    for (size_t i = 0; i <= last; ++i) {
        Vec2 here = spot(i), along = spot(std::min(i + 1, last)) - spot(i > 0 ? i - 1 : 0);
        double share = double(i) / double(last);
        Vec2 aside = along.orthogonal().normalized() * (half * (fork ? 1 - 0.8 * share : 1));
        auto first = uint16_t(corners.size());
        corners.insert(corners.end(), {{here + aside, {}, rim}, {here, {}, heart}, {here - aside, {}, rim}});
        covered = covered.expanded(here);
        if (i == 0) continue;
        for (int side : {0, 1}) {
            auto a = uint16_t(first - 3 + side), b = uint16_t(a + 1), c = uint16_t(first + side),
                 d = uint16_t(c + 1);
            indices.insert(indices.end(), {a, b, d, a, d, c});
        }
    }
    double glow = fading < 0 ? 1 : left(fading, GLOW_FADING_SECONDS);
    if (hasEnds() && !dark && glow > 0.02) {
        addGlow(points[0], GLOW_RADIUS * startSize, heart.withAlpha(alphaMod * glow));
        if (!fork) addGlow(points.back(), GLOW_RADIUS * endSize, heart.withAlpha(alphaMod * glow));
    }
    // The largest glow reaches 5 * 1.3 = 6.5 pixels from an end, which is also more than half the
    // band's width.
    covered = covered.grown(GLOW_RADIUS * 1.3);
}

void Arc::addGlow(Vec2 at, double size, Colour colour) {
    auto hub = uint16_t(corners.size());
    corners.push_back({at, {}, colour});
    constexpr int CORNERS = 8;
    for (int i = 0; i < CORNERS; ++i) { // a star of four rays
        corners.push_back(
            {at + Vec2::fromAngle(i * TAU / CORNERS) * (size * (i % 2 ? 0.35 : 1)), {}, colour.withAlpha(0)});
        indices.insert(indices.end(), {hub, uint16_t(hub + 1 + i), uint16_t(hub + 1 + (i + 1) % CORNERS)});
    }
}

// ---- along a trail ----

void ArcFollow::onEnter() {
    base = points;
    Arc::onEnter();
}

void ArcFollow::twitch(double dt) {
    points = base;
    if (points.size() < 2) return;
    bool jumps = roundHalfAway(age * 12) % 2 == 0;
    // Phases last a twelfth of a second. In an even one, only the first frame jumps; the others
    // show `base` unchanged. At 60 frames a second a jump is up to 25 pixels, of which `base`
    // keeps about 4.
    if (jumps && std::exchange(jumped, true)) return;
    if (!jumps) jumped = false;
    if (jumps)
        for (size_t i = 0; i < points.size(); ++i) {
            Vec2 way = Vec2::fromAngle(dice().real(0, TAU)) * (dice().real() * dt);
            points[i] += way * 1500;
            base[i] += way * 250;
        }
    // Finds the side to which the middle bulges. The points of `base` then drift the other way, by
    // 30 pixels a second on average, which shows from the next call on.
    Vec2 whole = points.back() - points[0], middle = points[points.size() / 2] - points[0];
    double side = -sign(middle.rotated(-whole.angle()).y);
    for (Vec2& point : base)
        point += Vec2::fromAngle(whole.angle() + PI / 2) * (side * dt * dice().real(-40, 60) * 3);
}
