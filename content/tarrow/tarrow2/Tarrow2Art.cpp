// The sphere shooter: a tall coat, one large open hand, and a ring behind the head. Loaded spheres are drawn
// by AmmoPath.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// The materials of a skin. The coat always has the player's colour.
struct Suit {
    Material hand, ring, palm, eyes, coat{};
};
// Each row lists hand, ring, palm and eyes; bodies() fills in the coat. Six rows times four player
// colours make the 24 looks that RECIPE counts through, so a new row needs a higher bound there.
constexpr Suit SKINS[] = {{STEEL, STEEL, ENERGY, LAMP},   {BRASS, BRASS, LAMP, FIRE},
                          {BONE, CRYSTAL, CRYSTAL, LAMP}, {SHELL, FRUIT, LAMP, LAMP},
                          {RELIC, CORE, PORTAL, BEACON},  {BARK, LEAF, FRUIT, BEACON}};

// The defaults are the resting pose. Designated initializers, as in bodies(), must name the fields
// in this order.
struct Pose {
    double x = 0, y = 0;           // pixels that it leans in its direction of flight
    double handX = 9.6, handY = 2; // position of the hand, relative to the middle of the coat
    double palm = 1;               // factor for the size of the light in its hand
    double sway = 0;               // how far the hem swings
    double lookX = 0, lookY = 0;
};

void puller(Drawing& d, const Suit& suit, const Pose& pose, double t) {
    // Each motion is a sine of t * TURN, so the animation closes without a jump when t goes from 0
    // to 1. The shifts of -1 and -2 let the hem and the hand trail behind the bobbing body.
    double bob = std::sin(t * TURN) * 0.6, x = 16 + pose.x, y = 20 + bob + pose.y;
    double hem = pose.sway + std::sin(t * TURN - 1) * 0.7;
    // The coat: one long bell, narrow at the neck. The hem swings a little late.
    d.slab({{x - 2.6, y - 3}, {x + 2.6, y - 3}, {x + 6 + hem, y + 10}, {x - 6 + hem, y + 10}}, 2, 3,
           {suit.coat, -0.02, 0.2}, {-0.15, -0.1, 1});
    for (double side : {-1.0, 1.0})
        d.capsule({x + side * 2 + hem, y + 11, 0}, {x + side * 1.8 + hem, y + 12, 0}, 1.2, 1.2,
                  {RUBBER, 0.15});
    // The hand that throws and pulls, with its light.
    double handX = x + pose.handX, handY = y + pose.handY + std::sin(t * TURN - 2) * 0.8;
    // The stretched arm starts at the shoulder on the hand's side, and the other arm hangs
    // opposite. A handX of 0 counts as right.
    double side = pose.handX < 0 ? -1 : 1;
    d.capsule({x + side * 3.5, y - 0.5, 4}, {handX - side * 1.6, handY, 5}, 1.7, 1.6, {suit.coat, -0.05});
    d.ball({handX, handY, 6}, {2.9, 2.9, 2}, {suit.hand, 0.05, 0.5});
    d.ball({handX + side * 0.4, handY, 9}, {1.5 * pose.palm, 1.5 * pose.palm, 1}, {suit.palm, 0.18, 0, true});
    d.capsule({x - side * 4, y - 0.5, 3}, {x - side * 6.6, y + 4, 4}, 1.5, 1.3, {suit.coat, -0.1});
    // The head in front of the ring.
    d.ring({x, y - 7.5, -6}, {8.6, 8.6}, 1.25, {suit.ring, 0.04, 0.4});
    d.ball({x, y - 7, 5}, {4.4, 4.7, 4}, {suit.coat, 0.08, 0.25});
    double faceX = x + 0.6 + pose.lookX, faceY = y - 6.4 + pose.lookY;
    d.ball({faceX, faceY, 9}, {3.2, 2.4, 1}, {RUBBER, -0.3});
    // Rounding one eye and adding 3 keeps the eyes the same distance apart while the head moves by
    // fractions of a pixel. At rest faceX is 16.6, which puts them at 15 and 18.
    int eyeX = int(std::lround(faceX - 1.6)), eyeY = int(std::lround(faceY + 0.4));
    for (int eye : {eyeX, eyeX + 3}) d.dot(eye, eyeY, suit.eyes, 7), d.dot(eye, eyeY - 1, suit.eyes, 7);
}

void bodies(Album& album, int look) {
    // A look holds the skin and the colour in one number: 13 is skin 3 (13 / 4) with colour 1 (13
    // % 4).
    Suit suit = SKINS[look / 4];
    suit.coat = PLAYER[look % 4];
    if (look % 4 == 0) // the panel where players choose a skin shows only one colour
        album.picture("../../icons/loadout_tarrow2-skin" + std::to_string(look / 4), 32, 36,
                      [=](Drawing& d) { puller(d, suit, {}, 0); });
    Sheet& sheet = album.sheet(
        "spriteframes-skin" + std::to_string(look / 4) + "-color" + std::to_string(look % 4), 32, 36);
    // The drawing functions capture by value, because suit and the poses are locals that end with
    // bodies().
    sheet.animation("default", 12, 10).draw([=](Drawing& d, double t) { puller(d, suit, {}, t); });
    sheet.animation("pull", 8, 12).draw([=](Drawing& d, double t) {
        puller(d, suit, {.handX = 10.2, .handY = -3, .palm = 1.5 + 0.4 * std::sin(t * TURN), .sway = -0.8},
               t);
    });
    struct Way {
        const char* name;
        double x, y;
    };
    for (Way way : {Way{"left", -1, 0}, {"right", 1, 0}, {"up", 0, -1}, {"down", 0, 1}}) {
        double side = way.x < 0 ? -1 : 1;
        // The hem swings against the flight, so the coat trails behind, while the body, the hand
        // and the gaze lead. For up and down, side is 1 and the hand stays on the right.
        Pose flies{.x = way.x * 1.6,
                   .y = way.y,
                   .handX = side * 9,
                   .handY = 2 + way.y * 2,
                   .sway = -way.x * 3.4,
                   .lookX = way.x * 1.4,
                   .lookY = way.y};
        sheet.animation(way.name, 8, 12).draw([=](Drawing& d, double t) { puller(d, suit, flies, t); });
        // The Tarrow leans against the rock, trembling.
        Pose leans = flies;
        // Sideways the hand reaches 11.5 pixels out at the height of the coat's middle. Up and
        // down it stays 5.5 to the right and reaches 12 above or below, as y grows downwards.
        leans.handX = way.x != 0 ? way.x * 11.5 : 5.5, leans.handY = way.x != 0 ? 0 : way.y < 0 ? -12 : 12;
        leans.sway = 0, leans.palm = 1.7;
        sheet.animation(std::string("push_") + way.name, 4, 20).draw([=](Drawing& d, double t) {
            Pose pose = leans;
            // Two whole swings fit into one pass of t, so the trembling loops without a jump.
            pose.x += std::sin(t * TURN * 2) * 0.4;
            puller(d, suit, pose, t);
        });
    }
}

// ---- spheres: glowing beads, white so that the game can tint them ----

void bead(Drawing& d, double radius, double bright = 0) {
    // Taking the centre from the sheet's size lets the same bead serve the 18 pixel sphere and the
    // 9 pixel ammo.
    double x = d.width / 2.0, y = d.height / 2.0;
    d.ball({x, y, 0}, {radius, radius, radius}, {TEXT, 0.2 + bright, 0, true});
    d.ball({x - radius * 0.25, y - radius * 0.25, radius}, {radius * 0.5, radius * 0.5, 1},
           {TEXT, 0.45, 0, true});
}

void blades(Drawing& d, int count, double radius, double length, Material material, double turn) {
    // This stays set for the rest of the drawing, and the "reflect" animation of the split sheet
    // relies on it, as it doesn't switch outlines off itself.
    d.outlined = false;
    double x = d.width / 2.0, y = d.height / 2.0;
    for (int i = 0; i < count; ++i) {
        // As turn goes from 0 to 1, each blade moves to the place of the next, so the loop closes
        // after only a part of a full turn: 72 degrees for five blades.
        double angle = (i + turn) * TURN / count, end = angle + length;
        Vec3 from{x + std::cos(angle) * radius, y + std::sin(angle) * radius, 0},
            to{x + std::cos(end) * (radius - 3), y + std::sin(end) * (radius - 3), 0};
        d.capsule(from, to, 0.4, 1.5, {material, 0.22, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    for (int look = 0; look < 24; ++look) bodies(album, look);

    album.sheet("pinball", 18, 18)
        .animation("ready", 4, 14)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            // The arc covers 4 of about 6.28 radians; the gap makes its rotation visible.
            d.ring({9, 9, -2}, {6.2, 6.2}, 0.55, {ENERGY, 0.1, 0, true}, t * TURN, t * TURN + 4);
            bead(d, 4 + 0.3 * std::sin(t * TURN));
        })
        .animation("vanish", 6, 16, Once)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            // The bead shrinks from 4 to 1.6 pixels and is then left out, while the ring goes on
            // widening from 3 toward 8. At t = 1 nothing is drawn.
            if (t < 0.6) bead(d, 4 * (1 - t));
            if (t < 1) d.ring({9, 9, 0}, {3 + t * 5, 3 + t * 5}, 1.1 - t, {ENERGY, 0.2, 0, true});
        });
    album.sheet("ammo", 9, 9)
        .animation("default", 4, 8)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            bead(d, 2.5 + 0.2 * std::sin(t * TURN));
        })
        .animation("reload", 6, 12)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            d.ring({4.5, 4.5, 0}, {2.8, 2.8}, 0.8, {TEXT, 0.2, 0, true}, t * TURN, t * TURN + 4.2);
        });
    album.sheet("trail", 6, 6).animation("default", 5, 14, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        // The spark shrinks from 2 to 0.5 pixels while its brightness falls from 0.2 to -0.15.
        d.ball({3, 3, 0}, {2 - t * 1.5, 2 - t * 1.5, 1}, {ENERGY, 0.2 - t * 0.35, 0, true});
    });
    album.sheet("hit", 36, 36).animation("hit", 6, 24, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        // The flash is gone after about a third of the time, when its radius is down to 3.1, and
        // leaves the ring and the sparks.
        if (t < 0.35) d.ball({18, 18, 1}, {8 - t * 14, 8 - t * 14, 2}, {TEXT, 0.4, 0, true});
        if (t >= 1) return;
        d.ring({18, 18, 0}, {5 + t * 11, 5 + t * 11}, 1.9 - t * 1.7, {ENERGY, 0.2, 0, true});
        for (int i = 0; i < 7; ++i) {
            // grain() gets no t here, so each spark keeps its own direction while it flies
            // outwards.
            double angle = i * TURN / 7 + grain(i, 1, 9), far = 6 + t * 10;
            Vec3 at{18 + std::cos(angle) * far, 18 + std::sin(angle) * far, 2};
            d.ball(at, {1.5 - t, 1.5 - t, 1}, {LAMP, 0.25, 0, true});
        }
    });
    album.sheet("slice", 48, 20).animation("slice", 6, 22, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        if (t >= 1) return;
        // The cut is at full length by t = 0.4, 22 pixels to each side of the middle at 24, and
        // afterwards only gets thinner and dimmer.
        double reach = 6 + 16 * std::min(1.0, t * 2.5), thin = 2 * (1 - t);
        for (double side : {-1.0, 1.0})
            d.capsule({24, 10, 0}, {24 + side * reach, 10, 0}, thin, 0.2, {TEXT, 0.3 - t * 0.2, 0, true});
    });
    album.sheet("flash", 24, 16).animation("flash", 4, 26, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        if (t >= 1) return;
        // The flash sits left of the middle to leave room for the streak, whose tip runs from x =
        // 12 toward 22 on a sheet 24 wide.
        d.ball({8, 8, 0}, {5 - t * 4, 6 - t * 5, 1}, {TEXT, 0.35, 0, true});
        d.capsule({8, 8, 0}, {12 + t * 10, 8, 0}, 3 - t * 2.5, 0.4, {ENERGY, 0.25, 0, true});
    });
    album.sheet("grind", 16, 20).animation("default", 4, 24).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int i = 0; i < 5; ++i) {
            // The five sparks fan out to the left, up to 1.1 radians to either side, from a point
            // near the right edge. int(t * 4) changes their lengths with each quarter of the loop.
            double angle = TURN / 2 + (i - 2) * 0.55 + t * 0.5, far = 5 + 4 * grain(i, int(t * 4), 3);
            d.capsule({13, 10, 0}, {13 + std::cos(angle) * far, 10 + std::sin(angle) * far, 0}, 1.2, 0.4,
                      {i % 2 ? LAMP : FIRE, 0.25, 0, true});
        }
        d.ball({13, 10, 2}, {2.6, 4, 1}, {TEXT, 0.35, 0, true});
    });
    album.picture("aim", 7, 7, [](Drawing& d) {
        // Draws an arrowhead that points right: for i = 0 both dots fall on the tip at (5, 3), and
        // i = 3 ends the arms at (2, 0) and (2, 6).
        for (int i = 0; i < 4; ++i)
            for (int y : {3 - i, 3 + i}) d.dot(5 - i, y, BEACON, 6);
    });

    // ---- its abilities for spheres in flight ----
    album.sheet("reflect", 48, 48).animation("reflect", 6, 18).draw([](Drawing& d, double t) {
        d.outlined = false;
        d.ring({24, 24, -2}, {20, 20}, 1.3, {ENERGY, 0.15, 0, true});
        blades(d, 5, 18, 0.7, ENERGY, t);
        d.ring({24, 24, 0}, {8, 8}, 0.8, {TEXT, 0.2, 0, true});
    });
    album.sheet("split", 52, 52)
        .animation("reflect", 6, 24)
        .draw([](Drawing& d, double t) { blades(d, 9, 23, 0.35, TEXT, t); })
        .animation("active", 8, 12)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            for (int i = 0; i < 3; ++i) {
                // Each arc reaches the start of the next one at t = 1, so a third of a turn is
                // enough for a smooth loop.
                double angle = (i + t) * TURN / 3;
                d.ring({26, 26, 0}, {21, 21}, 0.7, {ENERGY, -0.1, 0, true}, angle, angle + 0.8);
            }
        });
    album.picture("lens", 128, 128, [](Drawing& d) {
        d.fill([](int x, int y) {
            // The middle of 128 pixels lies between pixels 63 and 64, so 63.5 keeps the disc
            // symmetric. The radius of 62 leaves a clear rim at the edges.
            double far = std::hypot(x - 63.5, y - 63.5);
            return far < 62 ? pixel(TEXT, 7) : Pixel();
        });
    });
    album.sheet("implosion", 40, 40)
        .animation("prepare", 10, 10, Once)
        .draw([](Drawing& d, double t) { // a ring closes in on a dark core
            d.outlined = false;
            // The ring closes from 13 to 5 pixels just as the core grows from 2 to 5, so they meet
            // at the end.
            double radius = 13 - 8 * t;
            d.ring({20, 20, 0}, {radius, radius}, 0.8 + t, {ENERGY, 0.1 + 0.2 * t, 0, true});
            d.ball({20, 20, 2}, {2 + 3 * t, 2 + 3 * t, 1}, {RUBBER, -0.5});
        })
        .animation("implode", 6, 16)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            // The ring pulses between 6 and 8 around a core of 5.2, close to the size at which
            // "prepare" ends, so the core doesn't visibly jump between the two animations.
            double radius = 7 + std::sin(t * TURN);
            d.ring({20, 20, 0}, {radius, radius}, 2, {TEXT, 0.3, 0, true});
            d.ball({20, 20, 2}, {5.2, 5.2, 1}, {RUBBER, -0.5});
        });
});
} // namespace
