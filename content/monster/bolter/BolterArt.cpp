// The bolter: a horned drum on short wings. Its coil glows, and gets brighter before it strikes.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The middle of the picture, which is 84 by 66.
constexpr double X = 42, Y = 33;
// The bolt's picture starts from the same point, so moving the coil moves the end of the
// lightning, too; see `bolt`.
constexpr double COIL_X = 17, COIL_Y = 13; // from the middle of the body

// What differs between the frames of the bolter. An animation sets only the fields that it needs;
// the rest keep a calm, awake bolter of full size.
struct Pose {
    double beat = 0, charge = 0; // charge: how bright the coil glows, 0 to 1
    double turn = 0, fall = 0, size = 1;
    bool awake = true;
};

void bolter(Drawing& d, const Pose& p) {
    // The lambda `at` turns, scales and shifts points given from the middle of the body. It can't
    // scale radii, so each radius below is multiplied by `k`; without that, the dying bolter would
    // shrink in its layout but not in its parts.
    double c = std::cos(p.turn) * p.size, s = std::sin(p.turn) * p.size, k = p.size;
    auto at = [&](double x, double y, double z) {
        return Vec3{X + x * c - y * s, Y + p.fall + x * s + y * c, z};
    };
    for (double side : {-1.0, 1.0}) { // short wings
        double tip = p.beat * 6 * side;
        d.slab({at(side * 13, -8, 0), at(side * 26, -15 + tip, 0), at(side * 34, -9 + tip, 0),
                at(side * 28, -2 + tip * 0.6, 0), at(side * 13, 0, 0)},
               -6, 1, {BONE, side > 0 ? -0.16 : -0.04, 0.3}, {side * 0.4, -0.5, 1});
        // The foot of each ring moves outward by 1.8, but its tip curls back: ring 0 goes from 8
        // to 9.8, ring 3 from 13.4 to 10.7.
        for (int ring = 0; ring < 4; ++ring) // horns that bend inward
            d.capsule(at(side * (8 + ring * 1.8), -13 - ring * 3.2, side),
                      at(side * (9.8 + ring * (1.8 - ring * 0.5)), -16.2 - ring * 3.2, side),
                      (2.9 - ring * 0.6) * k, (2.3 - ring * 0.6) * k, {SHELL, 0.1, 0.4});
    }
    d.ball(at(0, 0, 0), {16.5 * k, 15.5 * k, 12}, {HIDE, 0.02, 0.3}, p.turn);
    // The middle hoop is the largest, 14.5 high against 12.5 for the outer two, which makes the
    // drum bulge.
    for (int band : {-1, 0, 1}) // the hoops of the drum
        d.ring(at(band * 7.0, 0, 8), {(5.5 - std::abs(band)) * k, (14.5 - std::abs(band) * 2) * k, 3},
               1.3 * k, {SHELL, band < 0 ? 0.12 : -0.02, 0.4}, -1.4, 1.4);
    d.capsule(at(6, 9, 9), at(COIL_X - 3, COIL_Y - 1, 10), 4.4 * k, 3.2 * k, {SLIME, 0.04, 0.5});
    for (int turnOf = 0; turnOf < 3; ++turnOf)
        d.ball(at(9 + turnOf * 3.2, 9.4 + turnOf * 1.5, 14), {1.5 * k, 3.6 * k, 1},
               {DANGER, -0.15 + p.charge * 0.35, 0, true}, 0.5);
    // The spark at the tip of the coil needs more charge than flying (0.1) or idling (0.05) gives,
    // so it shows only while the bolter shoots or starts to die.
    if (p.charge > 0.3)
        d.ball(at(COIL_X, COIL_Y, 16), {(1 + p.charge * 3) * k, (1 + p.charge * 3) * k, 1},
               {FIRE, p.charge * 0.4, 0, true});
    if (p.awake) {
        d.ball(at(5, -4, 12), {5.4 * k, 4.8 * k, 2}, {BONE, 0.1, 0.3});
        d.ball(at(6.5, -3.4, 16), {2.7 * k, 2.9 * k, 1}, {DANGER, 0, 0, true});
    } else
        d.capsule(at(0.5, -3.6, 13), at(10, -3, 13), 1.1 * k, 1.1 * k, {RUBBER, -0.2});
}

// The lightning from the coil to the hull. Its shape depends on `kind` and changes in each frame.
void bolt(Drawing& d, int kind, int frame) {
    // From coil to end it is (99, 111.5). Added to the coil's (17, 13), that gives (116, 124.5),
    // which is BOLT_END in Bolter.cpp. Change these values together, or the damage lands beside
    // the visible end.
    constexpr double FROM_X = 8 + COIL_X, FROM_Y = 8 + COIL_Y, TO_X = 124, TO_Y = 132.5;
    // Share of the bolt that is drawn in each frame. Frames 1 to 4 only crackle near the coil:
    // 0.28 * 11 = 3.08 draws four segments. From frame 5 it reaches the hull.
    constexpr double REACH[12] = {0, 0.1, 0.18, 0.28, 0.42, 1, 1, 1, 1, 1, 1, 0};
    // Zero leaves the first and last frame empty. The thickest frame is 9, in which the damage is
    // done.
    constexpr double THICKNESS[12] = {0, 0.5, 0.6, 0.7, 0.8, 2.2, 1.6, 1.2, 1.7, 2.6, 1, 0};
    constexpr int JOINTS = 11;
    if (THICKNESS[frame] == 0) return;
    auto joint = [&](int i) {
        // The sine is zero for joints 0 and 11, so both ends stay fixed while the middle may stray
        // furthest: up to 12 for kind 1 and 18 for kind 3.
        double share = double(i) / JOINTS, room = std::sin(share * TURN / 2) * (9 + kind * 3);
        double off = (grain(i, frame, kind) - 0.5) * 2 * room;
        // The bolt runs along (99, 111.5), so a shift by (1, -0.9) is nearly at right angles to
        // it.
        return Vec3{FROM_X + (TO_X - FROM_X) * share + off, FROM_Y + (TO_Y - FROM_Y) * share - off * 0.9, 0};
    };
    for (int i = 0; i < JOINTS * REACH[frame]; ++i) {
        // The next round asks for joint i + 1 with the same frame and kind, so the segments meet.
        Vec3 a = joint(i), b = joint(i + 1);
        d.capsule(a, b, THICKNESS[frame] + 0.8, THICKNESS[frame] + 0.8, {DANGER, 0.1, 0, true});
        // A thinner, brighter core over the glow.
        d.capsule(a + Vec3{0, 0, 5}, b + Vec3{0, 0, 5}, THICKNESS[frame] * 0.6, THICKNESS[frame] * 0.6,
                  {FIRE, 0.5, 0, true});
        // Every fourth segment branches, at places that shift with frame and kind: in frame 9 of
        // kind 1 these are segments 2, 6 and 10.
        if (frame > 4 && (i + frame + kind) % 4 == 0) // a branch of the bolt
            d.capsule(b, b + Vec3{(grain(i, frame, 9) - 0.5) * 26, 9, 0}, 0.9, 0.4, {DANGER, 0.15, 0, true});
    }
    if (frame > 4)
        d.ball({TO_X, TO_Y, 8}, {THICKNESS[frame] * 2.2, THICKNESS[frame] * 2, 1}, {FIRE, 0.5, 0, true});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("bolter", 84, 66);
    sheet.animation("fly", 6, 16).draw([](Drawing& d, double t) {
        bolter(d, {.beat = std::cos(t * TURN), .charge = 0.1});
    });
    // The bolter charges until frame 5. Then its lightning reaches the hull, which it damages in frame 9.
    sheet.animation("shoot2", 13, 7, Once).draw([](Drawing& d, double t) {
        // The 13 frames divide t into 12 steps. Adding 0.5 rounds, so that an inexact 5 / 12 still
        // gives frame 5.
        int frame = int(t * 12 + 0.5);
        // Rises from 0.2 to 1 in frames 0 to 4, stays full while the lightning is out, then drops
        // to 0.7, 0.4 and 0.1.
        double charge = frame < 5 ? 0.2 + frame * 0.2 : frame < 10 ? 1 : 0.7 - (frame - 10) * 0.3;
        bolter(d, {.beat = std::cos(frame * 2.2),
                   .charge = charge,
                   .turn = frame < 5    ? -0.03 * frame
                           : frame < 10 ? 0.1
                                        : 0});
    });
    // Must play once, as its end starts the next charge. Its 14 frames at 7 a second make a pause
    // of two seconds at normal pace.
    sheet.animation("idle", 14, 7, Once).draw([](Drawing& d, double t) {
        bolter(d, {.beat = std::cos(t * TURN * 4), .charge = 0.05, .fall = std::sin(t * TURN) * 1.2});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        bolter(d, {.beat = 0.5 + shake * 0.5, .turn = 0.25 + shake * 0.1, .awake = t < 0.5});
    });
    sheet.animation("die", 12, 13, Once).draw([](Drawing& d, double t) {
        // The last frame stays empty, so nothing is left of the body when the animation stops.
        if (t < 1)
            bolter(d, {.beat = 1,
                       .charge = t < 0.5 ? 1 - t * 2 : 0,
                       .turn = t * 2.4,
                       .fall = t * t * 14,
                       .size = 1 - t * t * 0.8,
                       .awake = t < 0.2});
    });
    Sheet& bolts = album.sheet("bolt", 132, 140);
    // Shown between strikes, so that the sprite of the lightning can stay in place unseen.
    bolts.animation("default", 1, 1).draw([](Drawing&, double) {});
    for (int kind = 1; kind <= 3; ++kind)
        bolts.animation("bolt" + std::to_string(kind), 12, 7, Once).draw([=](Drawing& d, double t) {
            // 12 frames at the rate of "shoot2", so a bolt that starts in its frame 0 stays in
            // step with the body.
            bolt(d, kind, int(t * 11 + 0.5));
        });
});
} // namespace
