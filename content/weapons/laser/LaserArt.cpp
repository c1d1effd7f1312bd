// The laser: a carriage on the rail, a cannon that unfolds from it, and a beam whose picture is repeated.
// Everything points up, except for beams, which run to the right.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int WIDTH = 48, HEIGHT = 56;

struct Model {
    const char* base;
    double half, barrel, length; // half the carriage's width; radius and length of the barrel
};
constexpr Model MODELS[] = {{"laserbase_small_sheet", 9, 2.6, 15},
                            {"laserbase_small_mid_sheet", 10.5, 3.0, 18},
                            {"laserbase_sheet", 12, 3.5, 21},
                            {"laserbase_midbig_sheet", 14, 4.1, 24},
                            {"laserbase_big_sheet", 16, 4.8, 28}};

// The carriage: wheels below, and a hood whose slits glow while it fires.
void carriage(Drawing& d, double half, double roll, bool fires) {
    double x = d.width / 2.0;
    for (double side : {-1.0, 1.0}) {
        Vec3 hub{x + side * (half - 2.5), 14.5, 4};
        d.ball(hub, {3.8, 3.8, 2}, {STEEL, -0.12, 0.4});
        // Frames 0, 1 and 2 give 0, 40 and 80 degrees. The next step, 120, looks like 0 again
        // because the three spokes stand 120 degrees apart, so the frames loop without a jump.
        double angle = roll * TURN / 9; // each of the three frames turns them by a third of their distance
        for (int spoke = 0; spoke < 3; ++spoke, angle += TURN / 3)
            d.ball(hub + Vec3{std::cos(angle) * 1.9, std::sin(angle) * 1.9, 2.4}, {0.9, 0.9, 1}, {TRIM, 0.2});
    }
    d.slab({{x - half + 3, 4}, {x + half - 3, 4}, {x + half, 13}, {x - half, 13}}, 2, 2, {PLATE, 0, 0.4},
           {0, -0.3, 1});
    d.capsule({x - half + 1, 13, 5}, {x + half - 1, 13, 5}, 1.3, 1.3, {TRIM, 0, 0.4});
    for (int slit = -1; slit <= 1; ++slit)
        d.capsule({x + slit * 3.6, 7, 4}, {x + slit * 3.6, 10, 4}, 0.7, 0.7,
                  fires ? Ink{ENERGY, 0.2, 0, true} : Ink{RUBBER, -0.1});
}

// The cannon. Folded, it is a stump behind two jaws; open, the lens is visible.
void cannon(Drawing& d, const Model& m, double open, double heat, double t) {
    // Folded, the barrel shows 42% of its length, and at open 1 all of it: 8.8 and 21 pixels for
    // the middle model. A value slightly above 1 stretches it a little further.
    double x = WIDTH / 2.0, foot = HEIGHT - 8, reach = m.length * (0.42 + open * 0.58);
    // Two whole swings fit into t from 0 to 1, so a looping animation closes smoothly.
    double shake = heat > 0 ? std::sin(t * TURN * 2) * 0.35 : 0, tip = foot - reach;
    d.ball({x, foot, 4}, {m.barrel * 1.9, m.barrel * 1.6, 5}, {STEEL, -0.1, 0.4});
    d.capsule({x, foot, 2}, {x + shake, tip + m.barrel, 2}, m.barrel, m.barrel * 0.85, {PLATE, 0.04, 0.5});
    for (int ring = 0; ring < 3; ++ring) {
        // The rings sit at 35, 55 and 75% of the reach. They glow above heat 0.2, so while
        // shooting (0.8) but not while idle (0.1). Each ring lags behind the one below it, which
        // makes the glow run toward the tip.
        double y = foot - reach * (0.35 + ring * 0.2);
        d.capsule({x - m.barrel + shake, y, 6}, {x + m.barrel + shake, y, 6}, 1.1, 1.1,
                  heat > 0.2 ? Ink{ENERGY, -0.25 + heat * 0.4 + 0.1 * std::sin(t * TURN - ring * 2), 0, true}
                             : Ink{TRIM, 0, 0.4});
    }
    for (double side : {-1.0, 1.0}) { // the jaws
        Vec3 hinge{x + side * (m.barrel + 0.6), tip + m.barrel * 1.4, 8};
        double spread = side * (0.15 + open * 0.5);
        // The last term pulls a closed jaw over the barrel. At open 0 the end lies about half a
        // barrel radius inward of its hinge, and at open 1 about 1.2 radii outward.
        Vec3 end{hinge.x + std::sin(spread) * m.barrel * 2 - side * (1 - open) * m.barrel * 0.8,
                 hinge.y - std::cos(spread) * m.barrel * 2, 8};
        d.capsule(hinge, end, 1.6, 0.9, {STEEL, 0.02, 0.5});
    }
    // In the stop animation, open falls as 1 - t * t, so the lens disappears at about t 0.71.
    if (open > 0.5)
        d.ball({x + shake, tip + m.barrel * 0.3, 7}, {m.barrel * 0.72, m.barrel * 0.72, 1},
               {ENERGY, -0.2 + open * 0.2 + heat * 0.3, 0, true});
}

// The support of the carriage where the rail is high above the hull.
void extension(Drawing& d, double half) {
    double x = d.width / 2.0;
    for (double side : {-1.0, 1.0})
        d.capsule({x + side * half * 0.7, 0, 0}, {x + side * half * 0.45, 9, 0}, 1.6, 1.4,
                  {STEEL, -0.14, 0.4});
    d.slab({{x - half * 0.6, 7}, {x + half * 0.6, 7}, {x + half * 0.4, 13}, {x - half * 0.4, 13}}, 3, 1.4,
           {PLATE, -0.16, 0.3}, {0, -0.2, 1});
}

// A piece of the beam: strands around a white core. Its left and right edges match, so that it can be
// repeated.
Pixel beam(int model, int x, int y, int width, int height) {
    // Adding 0.5 takes the middle of the pixel, so the rows are symmetric around the axis. Half
    // the thickness of the body grows from 1.3 pixels for model 0 to 4.3 for model 4. The angle
    // makes one full turn over the width, which is why the edges match.
    double off = y + 0.5 - height / 2.0, half = 1.3 + model * 0.75, along = x * TURN / width;
    double strand = std::sin(along) * half, second = -strand;
    double far = std::abs(off);
    Material light = model > 3 ? LAMP : model > 2 ? PORTAL : ENERGY;
    // The order of the tests decides what covers what: the core hides the strands, and the strands
    // lie over the body. Model 0 has no strand, model 1 has one, and the larger ones have two that
    // cross.
    if (far < half * 0.55) return pixel(ENERGY, 7);
    if (model > 0 && std::abs(off - strand) < 0.8) return pixel(light, 7);
    if (model > 1 && std::abs(off - second) < 0.8) return pixel(light, 6);
    if (far < half) return pixel(ENERGY, 6);
    // The veil falls from 1 at the edge of the body to 0 further out. It ends 2.9 pixels from the
    // axis for model 0 and 7.1 for model 4, which fits into pictures 8 and 16 pixels high.
    double veil = 1 - (far - half) / (1.6 + model * 0.3);
    return veil > 0 ? pixel(ENERGY, 4, int(60 + veil * 120)) : Pixel{};
}

void flash(Drawing& d, double size, double t, int rays, double bright) {
    d.outlined = false;
    Vec3 middle{d.width / 2.0, d.height / 2.0, 0};
    for (int i = 0; i < rays; ++i) {
        // While t goes from 0 to 1, the star turns by half the gap between two rays. The rays are
        // 0.3 to 1 times the size long, and the offset of 2.4 per ray keeps neighbours from
        // growing together.
        double angle = (i + t * 0.5) * TURN / rays, far = size * (0.65 + 0.35 * std::cos(t * TURN + i * 2.4));
        d.capsule(middle, middle + Vec3{std::cos(angle) * far, std::sin(angle) * far, 0}, size * 0.24, 0.4,
                  {ENERGY, bright - 0.15, 0, true});
    }
    d.ball(middle + Vec3{0, 0, 4}, {size * 0.42, size * 0.42, 1}, {ENERGY, bright + 0.2, 0, true});
}

const Recipe RECIPE([](Album& album) {
    for (const Model& m : MODELS) // frames 24 to 35 show the carriage while it fires
        album.sheet(m.base, 40, 20).grid(14, 3, [&m](Drawing& d, int column, int row) {
            // Frames 12 and 24, where LaserWeapon starts its two sets, are both multiples of 3, so
            // the wheels stand the same way in both sets.
            int frame = row * 14 + column;
            carriage(d, m.half, frame % 3, frame >= 24 && frame < 36);
        });
    // Three supports serve five carriages: LaserWeapon gives the first to variant 0, the second to
    // 1 and 2, and the third to 3 and 4.
    album.picture("laser_small_bottomextension", 40, 14, [](Drawing& d) { extension(d, 9.5); });
    album.picture("laser_bottomextension", 40, 14, [](Drawing& d) { extension(d, 12); });
    album.picture("laser_big_bottomextension", 40, 14, [](Drawing& d) { extension(d, 15.5); });

    Sheet& guns = album.sheet("laser_cannon", WIDTH, HEIGHT);
    for (int i = 0; i < 5; ++i) {
        const Model& m = MODELS[i];
        std::string model = std::to_string(i);
        // LaserWeapon builds the same names from a state and the number of the variant, so a pose
        // renamed here must be renamed there too. The inner function copies open and heat, because
        // they end with this call, while m refers to the lasting table.
        auto pose = [&](const char* name, int count, double fps, Play play, auto open, double heat) {
            guns.animation(name + model, count, fps, play).draw([&m, open, heat](Drawing& d, double t) {
                cannon(d, m, open(t), heat, t);
            });
        };
        pose("stopped_", 1, 10, Loop, [](double) { return 0.0; }, 0);
        // The cannon overshoots: it passes 1 at about t 0.55, is held at 1.06, and comes back to
        // about 1.02, close to the idle pose that follows.
        pose("start_", 7, 16, Once, [](double t) { return std::min(1.12 * std::sin(t * 2), 1.06); }, 0);
        pose("idle_", 4, 6, Loop, [](double) { return 1.0; }, 0.1);
        pose("shoot_", 4, 18, Loop, [](double) { return 1.0; }, 0.8);
        pose("stop_", 6, 14, Once, [](double t) { return 1 - t * t; }, 0);

        album.picture("laser_variations/beam" + model, 32, 8 + i * 2, [i](Drawing& d) {
            d.fill([&](int x, int y) { return beam(i, x, y, d.width, d.height); });
        });
    }
    album.sheet("laser_variations/hit", 32, 32).animation("default", 6, 18).draw([](Drawing& d, double t) {
        flash(d, 11, t, 7, 0);
    });
    album.sheet("laser_variations/muzzle_flash", 24, 24)
        .animation("glow", 4, 16)
        .draw([](Drawing& d, double t) { flash(d, 7 + std::sin(t * TURN), t, 5, 0.05); });
    album.sheet("laser_variations/burst", 48, 48)
        .animation("kapow", 6, 24, Once)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            // At t 1 nothing is drawn, so the finished animation leaves no picture behind.
            if (t >= 1) return;
            // The ring widens from 5 to 21 pixels, within the 24 that the sheet has on each side,
            // while it thins out to nothing.
            d.ring({24, 24, 0}, {5 + t * 16, 5 + t * 16}, 2.6 * (1 - t), {ENERGY, 0.2 - t * 0.4, 0, true});
            if (t < 0.5) flash(d, 18 * (1 - t), t, 9, 0.1);
        });
    album.picture("ray_particle", 4, 4,
                  [](Drawing& d) { d.stamp(0, 0, ENERGY, {".57.", "5777", "7775", ".75."}); });
});
} // namespace
