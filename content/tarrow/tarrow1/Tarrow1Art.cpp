// The flying driller: a round hood with two eyes in its shadow, a lamp on top and a jet on either side.
#include "art/Album.h"
#include "content/effects/PuffArt.h"
#include <numbers>
#include <tuple>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int SIZE = 32;
constexpr double MIDDLE = SIZE / 2.0;

// The materials of a skin. The hood always has the player's colour.
struct Suit {
    Material jets, trim, boots, lamp, hood{};
};
constexpr Suit SKINS[] = {{STEEL, BRASS, RUBBER, LAMP},    {BRASS, STEEL, BARK, FIRE},
                          {CRYSTAL, RELIC, CLOTH, BEACON}, {BONE, SHELL, BONE, DANGER},
                          {DOME, CORE, STEEL, PORTAL},     {BARK, LEAF, MOSS, FRUIT}};

struct Pose {
    double lean = 0;             // radians, clockwise
    double bob = 0;              // pixels down
    double lookX = 0, lookY = 0; // position of the face on the hood
    double trail = 0;            // pixels that the boots swing behind
    double tuck = 0;             // how far the boots are drawn up
    double flare = 0;            // how far the jets are spread from the body
    enum Eyes { Open, Shut, Narrow } eyes = Open;
};

void driller(Drawing& d, const Suit& suit, const Pose& pose) {
    double c = std::cos(pose.lean), s = std::sin(pose.lean);
    // Converts an offset from the middle of the body into a point of the picture, turned as the body leans.
    auto at = [&](double x, double y, double z = 0) {
        return Vec3{MIDDLE + x * c - y * s, MIDDLE + pose.bob + x * s + y * c, z};
    };
    for (double side : {-1.0, 1.0}) {
        Vec3 foot = at(side * 2.5 - pose.trail, 8.6 - pose.tuck, 0);
        d.capsule(at(side * 2.3, 5.5 - pose.tuck / 2, 0), foot, 1.7, 1.8, {suit.boots, 0.16});
        double spread = 7.4 + pose.flare;
        d.capsule(at(side * 6.4, 0.4, -1), at(side * spread, 3.8, -1), 2.5, 2.2, {suit.jets, 0.08, 0.5});
        d.capsule(at(side * spread, 4.8, -1), at(side * (spread + 0.2), 5.8, -1), 1.5, 1.9, {suit.boots, 0});
        d.ball(at(side * 6.6, -1.4, 0), {2.2, 1.3, 2}, {suit.trim, 0.1, 0.4}, pose.lean);
    }
    d.ball(at(0, 3.2, 1), {5.0, 4.2, 4}, {suit.hood, -0.1});
    d.ball(at(0, -1.8, 3), {6.3, 5.9, 6}, {suit.hood, 0.06, 0.25}, pose.lean);
    d.ball(at(pose.lookX, -0.6 + pose.lookY, 9), {4.3, 2.9, 1}, {RUBBER, -0.3}, pose.lean);
    d.ball(at(0, -8, 5), {2.2, 1.4, 2}, {suit.trim, 0.05, 0.4}, pose.lean);
    d.ball(at(0, -9.4, 8), {1.6, 1.4, 1}, {suit.lamp, 0.15, 0, true});

    Vec3 face = at(pose.lookX * 1.25, -0.6 + pose.lookY * 1.2);
    int x = int(std::lround(face.x - 0.5)), y = int(std::lround(face.y - 0.5));
    for (int eye : {x - 2, x + 1}) {
        if (pose.eyes != Pose::Shut) d.dot(eye, y, suit.lamp, 7);
        if (pose.eyes == Pose::Open) d.dot(eye, y - 1, suit.lamp, 7);
    }
}

// The drill, which points to the left; the game rotates it. In the first frame it is longest, as it has just
// hit the rock.
void drill(Drawing& d, double t, Material bit, double size) {
    double reach = (15 - 6 * t * t) * size, y = d.height / 2.0, root = d.width / 2.0 - 4;
    double radius = 4.2 * size;
    d.capsule({root, y, -2}, {root + 5, y, -2}, 2.2 * size, 2, {RUBBER, 0.1});
    d.capsule({root - 1.5, y, 0}, {root + 0.5, y, 0}, radius, radius, {BRASS, 0.02, 0.4});
    d.capsule({root - 3, y, 2}, {root - reach, y, 2}, radius * 0.92, 0.5, {bit, 0.08, 0.6});
    for (double x = root - 4; x > root - reach + 1; x -= 0.25) { // the groove winds toward the rock
        double wide = radius * 0.92 * (1 - (root - 3 - x) / (reach - 3)), angle = x * 0.95 + t * 4 * TURN;
        if (std::cos(angle) > 0) d.dot(int(x), int(y + std::sin(angle) * wide), bit, 2);
    }
}

// A puff from the jets: fire that cools to smoke.
void puff(Drawing& d, double t) {
    d.outlined = false;
    if (t < 0.3)
        d.ball({4, 4, 0}, {1.4 + t * 2, 1.4 + t * 2, 1}, {FIRE, 0.2 - t * 0.8, 0, true});
    else
        smokePuff(d, t, 4, 2);
}

// The flame below a jet. The nozzle is at the top of the picture.
void flame(Drawing& d, double t, double length) {
    d.outlined = false;
    double x = d.width / 2.0, flicker = std::sin(t * TURN) * 0.12 + std::sin(t * TURN * 2 + 1) * 0.1;
    length *= 1 + flicker;
    double sway = std::sin(t * TURN + 2) * 0.7;
    d.capsule({x, 1.5, 0}, {x + sway, length, 0}, 2.3, 0.5, {FIRE, -0.14, 0, true});
    d.capsule({x, 1.2, 1}, {x + sway * 0.5, length * 0.6, 1}, 1.5, 0.4, {FIRE, 0.2, 0, true});
}

const Recipe RECIPE([](Album& album) {
    // Bits of the drill, from the first to the best.
    constexpr std::tuple<const char*, Material, double> BITS[] = {
        {"drill", STEEL, 1},       {"drill1", STEEL, 1.12}, {"drill2", BRASS, 1.2},
        {"drill3", CRYSTAL, 1.28}, {"drill4", BLAST, 1.36}, {"drill_big", CORE, 1.5}};
    Sheet& bits = album.sheet("drill", 60, 26);
    for (auto [name, material, size] : BITS)
        bits.animation(name, 7, 20, Once).draw([=](Drawing& d, double t) { drill(d, t, material, size); });
    album.sheet("thruster", 10, 16)
        .animation("idle", 6, 14)
        .draw([](Drawing& d, double t) { flame(d, t, 5.5); })
        .animation("boosting", 6, 18)
        .draw([](Drawing& d, double t) { flame(d, t, 11.5); });
    album.sheet("puff", 8, 8).animation("default", 8, 16, Once).draw(puff);
    for (int look = 0; look < 24; ++look) {
        Suit suit = SKINS[look / 4];
        suit.hood = PLAYER[look % 4];
        std::string name =
            "spriteframes-skin" + std::to_string(look / 4) + "-color" + std::to_string(look % 4);
        if (look % 4 == 0) // each skin has one icon, in its first colour
            album.picture("../../icons/loadout_tarrow1-skin" + std::to_string(look / 4), SIZE, SIZE,
                          [=](Drawing& d) { driller(d, suit, {}); });
        Sheet& sheet = album.sheet(name, SIZE, SIZE);
        sheet.animation("default", 12, 10).draw([=](Drawing& d, double t) {
            Pose pose;
            pose.bob = std::sin(t * TURN) * 0.8;
            pose.tuck = std::sin(t * TURN - 1.1) * 0.6; // the boots move with a delay
            pose.flare = std::cos(t * TURN - 0.5) * 0.4;
            pose.eyes = t > 0.7 && t < 0.8 ? Pose::Shut : Pose::Open;
            driller(d, suit, pose);
        });
        for (int side : {-1, 1})
            sheet.animation(side < 0 ? "left" : "right", 8, 12).draw([=](Drawing& d, double t) {
                Pose pose;
                pose.lean = side * (0.3 + std::sin(t * TURN) * 0.03);
                pose.lookX = side * 2.2;
                pose.trail = side * (1.6 + std::sin(t * TURN * 2 + 1) * 0.6);
                pose.bob = std::sin(t * TURN) * 0.4;
                driller(d, suit, pose);
            });
        sheet.animation("up", 8, 12).draw([=](Drawing& d, double t) {
            Pose pose;
            pose.lookY = -2.4;
            pose.tuck = -0.8 + std::sin(t * TURN) * 0.5;
            pose.flare = -0.7;
            pose.bob = std::sin(t * TURN + 2) * 0.4;
            driller(d, suit, pose);
        });
        sheet.animation("down", 8, 12).draw([=](Drawing& d, double t) {
            Pose pose;
            pose.lookY = 2.0;
            pose.tuck = 1.8 + std::sin(t * TURN) * 0.5;
            pose.flare = 1.2 + std::sin(t * TURN + 1) * 0.3;
            driller(d, suit, pose);
        });
        // The animation starts after the hit: the Tarrow is thrown back, and then swings forward again.
        for (int side : {-1, 1})
            sheet.animation(side < 0 ? "drill_left" : "drill_right", 6, 18, Once)
                .draw([=](Drawing& d, double t) {
                    double kick = std::exp(-t * 4) * std::cos(t * 9);
                    Pose pose;
                    pose.lean = side * (0.22 - kick * 0.42);
                    pose.lookX = side * 2.2;
                    pose.trail = side * (1 - kick * 3);
                    pose.eyes = t < 0.7 ? Pose::Narrow : Pose::Open;
                    driller(d, suit, pose);
                });
    }
});
} // namespace
