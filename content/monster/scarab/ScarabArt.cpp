// The scarab: a broad beetle with humming wings and a claw on each side. Closed, it is a ball with a glowing
// seam.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double X = 52, Y = 42;

struct Pose {
    double beat = 0, y = 0;      // beat: phase of the wings; y: height
    double fold = 0;             // 1: rolled up into a ball
    double arms = 1, reach = 0;  // arms: 0 once they are thrown off; reach: 1 when they are lifted
    double throat = 0, gape = 0; // the crater on its back: how full it is, and how far it is open
    // seam: glow and thickness of the line between the halves, which shows only when fold is above
    // 0.6; crack: how far the halves have moved apart.
    double seam = 0, crack = 0;
    bool awake = true;
};

void claw(Drawing& d, double side, const Pose& p) {
    // Folding pulls the arm toward the middle: at a fold of 0.8, in is 0.4 and the wrist is 14
    // pixels from the middle instead of 35. Lifting raises the wrist by up to 14 pixels and the
    // elbow by 40% of that, while the root stays in place.
    double in = 1 - p.fold * 0.75, up = p.reach * 14;
    Vec3 root{X + side * 17 * in, Y + 5 + p.y, 8}, elbow{X + side * 29 * in, Y + 12 + p.y - up * 0.4, 9},
        wrist{X + side * 35 * in, Y + 3 + p.y - up, 10};
    d.capsule(root, elbow, 4.2, 3.6, {HIDE, 0.02, 0.2});
    d.capsule(elbow, wrist, 3.6, 4.8, {SHELL, 0.04, 0.3});
    d.capsule(wrist, wrist + Vec3{side * 6 * in, -12, 1}, 4.2, 0.9, {SHELL, 0.12, 0.4});
    d.capsule(wrist, wrist + Vec3{-side * 4 * in, -11, 2}, 3, 0.8, {BONE, 0.02, 0.4});
}

// Draws the beetle for one pose. The parts drop out one after the other as fold grows: the face
// and the crater above 0.6, the wings from 0.75 and the claws from 0.9.
void scarab(Drawing& d, const Pose& p) {
    double y = Y + p.y, open = 1 - p.fold;
    if (open > 0.25)
        for (double side : {-1.0, 1.0}) // the wings
            for (int wing = 0; wing < 2; ++wing) {
                // The two wings on a side beat against each other. The outer corners move by the
                // full lift, the inner rear one by 40% of it, and the root not at all.
                double lift = (wing ? -1 : 1) * p.beat * 5;
                d.slab({{X + side * 5, y - 10},
                        {X + side * (20 + wing * 4) * open, y - 25 + wing * 6 + lift},
                        {X + side * (31 + wing * 3) * open, y - 23 + wing * 8 + lift},
                        {X + side * 21 * open, y - 13 + wing * 4 + lift * 0.4}},
                       -12 - wing, 0.8, {GLASS, 0.1 - wing * 0.1, 0.5}, {side * 0.3, -0.4, 1});
            }
    if (p.arms > 0 && p.fold < 0.9) claw(d, -1, p), claw(d, 1, p);
    // Open, the body measures 22 by 14 from its middle. Folded with its arms it is 18 by 18, and
    // thus round. Without arms it is narrower and a little higher: 16 by 17 when open.
    double wide = 22 - p.fold * 4 - (1 - p.arms) * 6, high = 14 + p.fold * 4 + (1 - p.arms) * 3;
    d.ball({X, y + 3 * open, 0}, {wide * 0.86, high * 0.86, 12}, {HIDE, -0.04, 0.2});
    for (double side : {-1.0, 1.0}) // the two halves of its shell
        d.ball({X + side * wide * 0.34 * (1 + p.crack), y - 2 * open, 6}, {wide * 0.68, high, 11},
               {SHELL, side < 0 ? 0.12 : 0.02, 0.5}, side * 0.22 * open);
    if (p.fold > 0.6) {
        // Six strokes run from 15 pixels left of the middle to 15 right of it. Each ends at the
        // height where the next begins. For a negative odd i the remainder is -1, which still
        // counts as true.
        for (int i = -3; i < 3; ++i) // the jagged, glowing seam between the halves
            d.capsule({X + i * 5.0, y + (i % 2 ? 2.2 : -2.2), 24},
                      {X + (i + 1) * 5.0, y + (i % 2 ? -2.2 : 2.2), 24}, 1 + p.seam * 0.7, 1 + p.seam * 0.7,
                      {DANGER, 0.05 + p.seam * 0.25, 0, true});
        return;
    }
    // The crater on its back, from which it shoots, and its face below.
    double mouth = 5 + p.throat * 2.5;
    d.ball({X, y - high + 2, 14}, {mouth + 2, 3.6 + p.throat, 4}, {HIDE, 0.08, 0.3});
    // The glow fills 60% of the mouth when gape is 0. At 1.4 and with an empty throat it is 5.8
    // pixels wide from the middle, still inside the rim of 7.
    d.ball({X, y - high + 1, 19}, {mouth * (0.6 + p.gape * 0.4), 1.8 + p.gape * 1.6, 2},
           {SLIME, 0.05 + p.throat * 0.25, 0, true});
    d.ball({X, y + 9, 14}, {8, 5.5, 5}, {HIDE, 0.1, 0.3});
    for (double side : {-1.0, 1.0}) {
        if (p.awake) d.ball({X + side * 4.2, y + 8, 20}, {1.9, 1.7, 1}, {DANGER, 0, 0, true});
        d.capsule({X + side * 3, y + 13, 17}, {X + side * 6, y + 18, 17}, 1.4, 0.6, {BONE, 0.05, 0.3});
        // Stumps of the arms.
        if (p.arms <= 0) d.ball({X + side * (wide - 1), y + 5, 12}, {3, 3.4, 2}, {SLIME, 0.12, 0.4});
    }
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("scarab", 104, 84);
    sheet.animation("idle", 8, 12).draw([](Drawing& d, double t) {
        // The wings beat twice per round. Whole beats are needed for the loop to close without a
        // jump.
        scarab(d, {.beat = std::cos(t * TURN * 2),
                   .y = std::sin(t * TURN) * 1.6,
                   .reach = 0.06 * std::sin(t * TURN)});
    });
    // The crater fills, and the shots are fired in frame 12.
    sheet.animation("shoot", 18, 10, Once).draw([](Drawing& d, double t) {
        // An animation that plays once runs t from 0 to 1, so 18 frames need a factor of 17. The
        // crater is full in frame 11. Scarab::frameShown launches the fan in frame 12, so the two
        // must change together.
        double frame = t * 17, full = std::min(1.0, frame / 11);
        bool isOut = frame > 11.5;
        double after = std::max(0.0, frame - 12);
        // On firing, the body is pushed down by 5 pixels and the claws are at their highest. Both
        // are back at 0 in the last frame, close to the pose of "idle".
        scarab(d, {.beat = std::cos(frame * 2),
                   .y = isOut ? std::max(0.0, 5 - after) : -2 * full,
                   .reach = isOut ? std::max(0.0, 1 - after * 0.2) : full * full,
                   .throat = isOut ? 0 : full,
                   .gape = isOut ? std::max(0.0, 1.4 - after * 0.3) : 0});
    });
    sheet.animation("shrink", 9, 13, Once).draw([](Drawing& d, double t) {
        // The trembling fades as the ball closes. fold reaches 1 after two thirds of the time: in
        // frame 5, when Scarab turns invulnerable, it is about 0.94, and the claws are hidden.
        scarab(d, {.y = std::sin(t * 20) * (1 - t),
                   .fold = std::min(1.0, t * 1.5),
                   .reach = t,
                   .seam = t,
                   .awake = t < 0.4});
    });
    sheet.animation("protected", 6, 7).draw([](Drawing& d, double t) {
        scarab(d, {.y = std::sin(t * TURN) * 0.8, .fold = 1, .seam = 0.5 + 0.5 * std::sin(t * TURN)});
    });
    sheet.animation("grow", 13, 13, Once).draw([](Drawing& d, double t) {
        // The ball only trembles in the first half and unfolds in the second. In frame 8, when
        // Scarab loses its protection, shut is about 0.67, and one frame later the face is back.
        double shut = t < 0.5 ? 1 : std::max(0.0, 2 - t * 2);
        scarab(d, {.y = std::sin(t * 40) * (t < 0.5 ? 1.2 : 0), .fold = shut, .reach = shut, .seam = 1});
    });
    // A crack appears; then the arms are gone.
    sheet.animation("armoff", 12, 12, Once).draw([](Drawing& d, double t) {
        // With 12 frames, t is 0.09 in the second one, so only the first still shows the arms.
        bool isOff = t > 0.08;
        scarab(d, {.beat = std::cos(t * 40),
                   .y = std::sin(t * 34) * 3 * (1 - t),
                   .arms = isOff ? 0.0 : 1.0,
                   .reach = 1,
                   .gape = 1 - t});
        // Even drops fly to the left and odd ones to the right. Later ones fly further, and all
        // have shrunk to nothing when t is 1.
        for (int drop = 0; isOff && drop < 8; ++drop) {
            double side = drop % 2 ? 1 : -1, far = 22 + t * (10 + drop * 2);
            d.ball({X + side * far, Y + 4 - drop + t * t * 30, 20}, {2.2 * (1 - t), 2 * (1 - t), 1},
                   {SLIME, 0.15, 0.4});
        }
    });
    // Two shots are fired in each of the frames 3, 6 and 9.
    sheet.animation("quickshot", 16, 7).draw([](Drawing& d, double t) {
        // Rounds to the nearest frame, so that the poses agree with the frames in which
        // Scarab::frameShown spits. After the last shots the throat fills by 0.1 per frame up to
        // 0.5, and the next round goes on with 0.6.
        int frame = int(t * 16 + 0.5);
        bool spits = frame > 0 && frame <= 10 && frame % 3 == 0;
        scarab(d, {.beat = std::cos(frame * 1.9),
                   .y = spits ? 3.5 : std::sin(t * TURN),
                   .arms = 0,
                   .throat = spits        ? 0
                             : frame > 10 ? (frame - 10) * 0.1
                                          : 0.6,
                   .gape = spits ? 1.4 : 0.2});
    });
    sheet.animation("die", 15, 12, Once).draw([](Drawing& d, double t) {
        // Leaves the last frame empty, so nothing stays visible once the animation has ended.
        if (t >= 1) return;
        double size = 1 - t;
        // The body disappears after 60% of the time, and only the pieces of shell and slime
        // remain.
        if (t < 0.6)
            scarab(d, {.beat = 1,
                       .y = t * t * 26,
                       .arms = 0,
                       .throat = t * 2,
                       .gape = 1.5,
                       .crack = t * 1.6,
                       .awake = false});
        for (int piece = 0; piece < 12; ++piece) {
            // Spreads twelve pieces evenly around the middle. They fly from 8 to 42 pixels away,
            // less far up and down than sideways, and sink faster and faster.
            double angle = piece * TURN / 12 + 0.2, far = 8 + t * 34;
            d.ball({X + std::cos(angle) * far, Y + std::sin(angle) * far * 0.8 + t * t * 16, 30},
                   {5 * size, 3.4 * size, 2}, {piece % 3 ? SHELL : SLIME, 0.1, 0.4}, angle + t * 6);
        }
    });

    // The shot, which flies to the right with a tail of light.
    Sheet& seed = album.sheet("seed", 26, 16);
    seed.animation("flying", 4, 14).draw([](Drawing& d, double t) {
        // Each ball of the tail lies 3.6 pixels further back and is smaller and darker than the
        // one before. Adding i to the angle lets a wave run through the tail.
        for (int i = 1; i <= 3; ++i)
            d.ball({17 - i * 3.6, 8 + std::sin(t * TURN + i) * 0.6, -double(i)},
                   {3 - i * 0.7, 2.4 - i * 0.5, 1}, {DANGER, 0.05 - i * 0.04, 0, true});
        d.capsule({14, 8, 2}, {20, 8, 2}, 3.6, 2, {SHELL, 0.14, 0.6});
        d.ball({17, 7.4, 7}, {1.6, 1.3, 1}, {DANGER, 0.1, 0, true});
    });
    seed.animation("hit", 6, 16, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        // The ring grows from 2 to 9 pixels sideways and to 7 up and down, so the middles of the
        // splinters stay inside the sheet of 26 by 16.
        for (int i = 0; i < 7; ++i)
            d.ball({13 + std::cos(i * TURN / 7) * (2 + t * 7), 8 + std::sin(i * TURN / 7) * (2 + t * 5), 1},
                   {2.6 - t * 2.2, 2.4 - t * 2, 1}, {i % 2 ? SHELL : DANGER, 0.2, 0.3});
    });
});
} // namespace
