// The drones of the yard. Each is known by its outline alone: the carrier is a round pot under two rotors,
// the fighter a lean dart with its nose down, the parasite a flat shell on six legs.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int POT_SIZE = 26;
constexpr double MIDDLE = POT_SIZE / 2.0;

struct Look {
    Material shell, belt;
    double askew; // how many pixels lower the right rotor hangs
};
constexpr Look YARD{PLATE, TRIM, 0}, CAVE{MOSS, BARK, 1.6};

void rotor(Drawing& d, Vec3 hub, double t, const Look& look) {
    // Blades seen from the side: their half length swings between 5.5 at t = 0 and 1.2 at t =
    // 0.25, which reads as spinning.
    double wide = 1.2 + 4.3 * std::abs(std::cos(t * TURN));
    d.capsule(hub, hub + Vec3{0, 3, 0}, 0.7, 0.7, {STEEL, -0.1, 0.5});
    d.capsule(hub - Vec3{wide, 0, 0}, hub + Vec3{wide, 0, 0}, 0.7, 0.7, {GLASS, 0.16, 0.5});
    d.ball(hub + Vec3{0, 0, 2}, {1.2, 1.2, 1}, {look.belt, 0.1, 0.4});
}

// The carrier drone. It leans into its flight, and is stretched while it flies up or down.
void pot(Drawing& d, double t, Vec3 way, const Look& look) {
    // Only a resting drone bobs. y grows downward, so flying right (lean 1.6) lifts the left rotor
    // by 1.12 and lowers the right one by as much.
    double lean = way.x * 1.6, bob = way.x == 0 && way.y == 0 ? std::sin(t * TURN) * 0.5 : 0;
    Vec3 body{MIDDLE + lean * 0.4, 12 + bob, 0};
    rotor(d, {MIDDLE - 6 + lean, 4.5 + bob - lean * 0.7, 3}, t, look);
    rotor(d, {MIDDLE + 6 + lean, 4.5 + bob + lean * 0.7 + look.askew, 3}, t + 0.35, look);
    d.capsule({MIDDLE - 6 + lean * 0.8, 7.6 + bob, 1}, {MIDDLE + 6 + lean * 0.8, 7.6 + bob + look.askew, 1},
              1, 1, {STEEL, -0.05, 0.5});
    // Squaring way.y gives up and down the same stretch: the half sizes go from 5.4 by 4.8 to 5.1
    // by 5.1.
    d.ball(body, {5.4 - way.y * way.y * 0.3, 4.8 + way.y * way.y * 0.3, 5}, {look.shell, 0.02, 0.5});
    d.capsule(body + Vec3{-4.6, 1.6, 4}, body + Vec3{4.6, 1.6, 4}, 0.9, 0.9, {look.belt, 0.04, 0.4});
    Vec3 eye = body + Vec3{way.x * 2.6, -1 + way.y, 6};
    d.ball(eye, {1.7, 1.7, 1}, {RUBBER, -0.1, 0.4});
    d.ball(eye + Vec3{0, 0, 2}, {1, 1, 0.6}, {ENERGY, 0.3, 0, true});
}

// Drawn around the same middle and at the same sheet size as the pot, so it fits over a carrier
// without an offset. From closed to open the tips go from 1.6 to 4.2 pixels off the middle and
// rise by 1.
void claw(Drawing& d, double open) {
    for (double side : {-1.0, 1.0}) {
        Vec3 elbow{MIDDLE + side * (3.2 + open * 1.4), 19, 4};
        d.capsule({MIDDLE + side * 2, 16, 3}, elbow, 0.8, 0.8, {STEEL, 0.02, 0.5});
        d.capsule(elbow, {MIDDLE + side * (1.6 + open * 2.6), 22.6 - open, 4}, 0.8, 0.6, {STEEL, 0.1, 0.5});
    }
}

void carrier(Album& album, const std::string& name, const Look& look) {
    auto& sheet = album.sheet(name, POT_SIZE, POT_SIZE);
    // The lambda copies the direction and the look, so it doesn't depend on this loop's variables
    // when it draws.
    for (auto [way, to] : {std::pair{"idle", Vec3{}},
                           {"left", Vec3{-1, 0}},
                           {"right", Vec3{1, 0}},
                           {"up", Vec3{0, -1}},
                           {"down", Vec3{0, 1}}})
        sheet.animation(way, 4, 16).draw([=](Drawing& d, double t) { pot(d, t, to, look); });
}

// ---- battle drones and parasites ----

void dart(Drawing& d, double t, double lean, double power) {
    // The lean moves the top of the body one way and its lower end half as far the other way, so
    // the dart tilts: at -2.4 the top goes to 9.6 and the lower end to 13.2. The power, from 0 to
    // 1, sizes the glow at the nose.
    double x = 12, beat = std::sin(t * TURN) * 1.4;
    for (double side : {-1.0, 1.0})
        d.slab({{x + side * 1.5, 6},
                {x + side * 9 + lean, 2 + beat},
                {x + side * 8 + lean, 5.5 + beat},
                {x + side * 2, 11}},
               1, 0.8, {STEEL, 0.04, 0.5}, {side * 0.4, -0.5, 1});
    d.capsule({x + lean, 4, 2}, {x - lean * 0.5, 15, 2}, 2.9, 1.7, {LAMP, 0, 0.5});
    d.capsule({x - lean * 0.5, 16, 2}, {x - lean * 0.7, 20, 2}, 1, 0.6, {STEEL, 0, 0.6});
    d.ball({x + lean * 0.6, 7, 6}, {1.4, 1.8, 1}, {GLASS, 0.2, 0.9});
    if (power > 0) d.ball({x - lean * 0.7, 20.6, 6}, {power * 2.6, power * 2.6, 1}, {ENERGY, 0.3, 0, true});
}

void parasite(Drawing& d, double t) {
    for (int leg = 0; leg < 6; ++leg) {
        // Integer division gives three pairs, at -1, 0 and 1, with even and odd legs on opposite
        // sides. The phase of 2.1 is about a third of a turn, so legs that follow each other in
        // the count swing one after another.
        double side = leg % 2 ? 1 : -1, at = leg / 2 - 1.0, swing = std::sin(t * TURN + leg * 2.1) * 1.2;
        Vec3 hip{12 + at * 3.4, 8, 0}, knee = hip + Vec3{at * 2.4 + side, 3 + swing * 0.4, side * 3};
        d.capsule(hip, knee, 0.8, 0.7, {RUBBER, 0.12, 0.4});
        d.capsule(knee, knee + Vec3{at * 1.2 + swing * 0.5, 3.4, 0}, 0.7, 0.4, {STEEL, 0.1, 0.5});
    }
    // Cuts the shell off below y = 9, which leaves a flat underside; the limit is lifted again
    // before the eyes are drawn.
    d.bottom = 9;
    d.ball({12, 9, 2}, {8.6, 4.6, 5}, {BRASS, 0.02, 0.6});
    d.bottom = 1e9;
    for (int eye = -1; eye <= 1; ++eye) d.ball({12.0 + eye * 3.6, 7.2, 8}, {1, 1, 1}, {ENERGY, 0.3, 0, true});
}

void sparks(Drawing& d, double t) {
    d.outlined = false;
    for (int ray = 0; ray < 6 && t < 1; ++ray) {
        Vec3 way{std::cos(ray * TURN / 6 + 0.4), std::sin(ray * TURN / 6 + 0.4), 0};
        // Each ray keeps its length of 2 while it moves outward, and its inner end thins from 1.5
        // towards 0.2.
        d.capsule(Vec3{8, 8, 0} + way * (t * 5), Vec3{8, 8, 0} + way * (2 + t * 5), 1.3 * (1 - t) + 0.2, 0.3,
                  {ENERGY, 0.3, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    carrier(album, "transport", YARD);
    carrier(album, "cave", CAVE);
    auto& claws = album.sheet("claw", POT_SIZE, POT_SIZE);
    claws.animation("open", 1).draw([](Drawing& d, double) { claw(d, 1); });
    claws.animation("closed", 1).draw([](Drawing& d, double) { claw(d, 0); });
    for (auto [name, ore] : {std::pair{"iron", Ore::Iron}, {"water", Ore::Water}, {"sand", Ore::Sand}})
        album.picture(name, 10, 10, [ore = ore](Drawing& d) { orePiece(d, ore, {5, 5, 2}, 2.9, 5); });

    auto& battle = album.sheet("battle", 24, 24);
    battle.animation("idle", 4, 14).draw([](Drawing& d, double t) { dart(d, t, 0, 0); });
    battle.animation("move", 4, 18).draw([](Drawing& d, double t) { dart(d, t, 0, 0); });
    battle.animation("move_left", 4, 18).draw([](Drawing& d, double t) { dart(d, t, -2.4, 0); });
    battle.animation("move_right", 4, 18).draw([](Drawing& d, double t) { dart(d, t, 2.4, 0); });
    // The wings are held still while the glow grows until t = 0.7, then it goes out: at 0.35 it
    // has half its size.
    battle.animation("shoot", 8, 16, Once).draw([](Drawing& d, double t) {
        dart(d, 0, 0, t < 0.7 ? t / 0.7 : 0);
    });
    auto& crawler = album.sheet("parasite", 24, 16);
    crawler.animation("idle", 6, 10).draw(parasite);
    crawler.animation("quick", 6, 26).draw(parasite);

    auto& bolt = album.sheet("bolt", 16, 16);
    bolt.animation("flying", 2, 16).draw([](Drawing& d, double t) {
        d.outlined = false;
        // The thick end is on the right, and the tail on the left grows longer as t rises.
        d.capsule({4 - t * 2, 8, 0}, {12, 8, 0}, 0.6, 1.8, {ENERGY, 0.3, 0, true});
    });
    bolt.animation("hit", 5, 20, Once).draw(sparks);
    bolt.animation("none", 1).draw([](Drawing&, double) {});
    album.picture("spark", 4, 4, [](Drawing& d) { d.stamp(0, 0, ENERGY, {".66.", "6776", "6776", ".66."}); });
});
} // namespace
