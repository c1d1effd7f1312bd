// The jumper: slight, on its toes, 21 pixels tall. A hood in its player's colour, a long scarf that
// trails behind it, a hook on its back.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int WIDTH = 44, HEIGHT = 40;
// The middle column is 22 and the feet stand at 40 / 2 + 8 = 28, which leaves 12 rows below them
// for poses that reach lower.
constexpr double MIDDLE = WIDTH / 2.0,
                 GROUND = HEIGHT / 2.0 + 8; // the jumper's feet are 8 pixels below the middle of the picture

enum class Hat : uint8_t { None, Straw, Ears, Crescent };
// `hood` is missing from SKINS and gets the player's colour in RECIPE.
struct Suit {
    Material cloth, scarf, hook;
    Hat hat;
    Material hood{};
};
// RECIPE picks the entry with look / 4 for 16 looks, so there have to be four.
constexpr Suit SKINS[] = {{RUBBER, FIRE, STEEL, Hat::None},
                          {BARK, LEAF, BRASS, Hat::Straw},
                          {CLOTH, CRYSTAL, RELIC, Hat::Ears},
                          {BONE, FIRE, BRASS, Hat::Crescent}};

// A place on the jumper's body, in pixels from the point between its feet: x is ahead, negative y is up.
struct Spot {
    double x = 0, y = 0;
    Spot operator+(Spot o) const { return {x + o.x, y + o.y}; }
    Spot operator*(double k) const { return {x * k, y * k}; }
};
enum class Seen { Side, Front, Back };

// The poses below name only the fields they change and leave the others at these defaults.
// Designated initializers must follow the order of declaration, so moving a field breaks them.
struct Pose {
    Spot hip{0, -8};
    double lean = 0; // radians forward
    // Index 0 is the limb that jumper() draws further back and darker, index 1 the one in front.
    Spot feet[2]{{-2, -1}, {2, -1}}, hands[2]{{-3.4, -9}, {3.4, -9}};
    Spot scarf{-6, 3}; // position of the scarf's end, relative to the neck
    // Looping poses move this by whole turns while t runs from 0 to 1, so that the scarf doesn't
    // jump when the animation starts again.
    double wave = 0;   // phase of the scarf's wave, in turns
    double turn = 0;   // radians by which the whole body is rotated forward
    bool rolled = false;
    Seen seen = Seen::Side;
};

// Converts places on the posed body to the picture.
class Figure {
public:
    Figure(const Pose& pose, int side) : pose(pose), side(side) {
        // A positive lean moves the shoulder ahead: with the hip at (0, -8) it is at (0, -13) for
        // a lean of 0, and about 2 pixels further ahead for the 0.42 of run().
        shoulder = pose.hip + turned({0, -5}, pose.lean);
        // The head takes only 0.7 of the lean, so it stays more upright than the trunk.
        head = shoulder + turned({pose.seen == Seen::Side ? 0.8 : 0, -3.9}, pose.lean * 0.7);
    }
    // Rotates first and mirrors afterwards, so a positive turn is forward on both sides. The point
    // between the feet lands at (22, 28); after half a turn it is at (22, 9), 9.5 pixels above the
    // turning point instead of below it.
    Vec3 at(Spot spot, double z = 0) const {
        constexpr double TURNING_POINT_Y = -9.5; // the body rotates around this point
        Spot far = turned({spot.x, spot.y - TURNING_POINT_Y}, pose.turn);
        return {MIDDLE + side * far.x, GROUND + TURNING_POINT_Y + far.y, z};
    }
    Spot back() const { // place of the hook and the star on its back
        // A rolled body has no useful shoulder, so the place is fixed; at() still carries it
        // around with the turn.
        return pose.rolled ? Spot{-3, -9}
                           : shoulder + turned({pose.seen == Seen::Side ? -3.6 : 0, 1.8}, pose.lean);
    }
    // Only a reference: the Pose has to outlive the Figure.
    const Pose& pose;
    int side;
    Spot shoulder, head;

private:
    // As y points down, a positive angle tips what is up toward the front: (0, -5) becomes (5, 0)
    // after a quarter turn.
    static Spot turned(Spot spot, double angle) {
        double c = std::cos(angle), s = std::sin(angle);
        return {spot.x * c - spot.y * s, spot.x * s + spot.y * c};
    }
};

void limb(Drawing& d, const Figure& body, Spot root, Spot end, double bend, double z, Ink ink, double thick) {
    // The joint is the midpoint, shifted along x only. A positive bend pushes it ahead, as for
    // knees, a negative one back, as for elbows.
    Spot joint = (root + end) * 0.5 + Spot{bend, 0};
    d.capsule(body.at(root, z), body.at(joint, z), thick, thick * 0.9, ink);
    d.capsule(body.at(joint, z), body.at(end, z), thick * 0.9, thick * 0.75, ink);
}

void scarf(Drawing& d, const Figure& body, const Suit& suit, Spot from) {
    // `across` is at right angles to the scarf and 0.11 of its length. For the scarf of run(),
    // (-13, -1.5), the tip therefore swings by up to about 2 pixels.
    Spot end = body.pose.scarf, across{-end.y * 0.11, end.x * 0.11};
    Vec3 last = body.at(from, 2);
    for (int i = 1; i <= 6; ++i) {
        // The swing grows from nothing at the neck to its full size at the tip. The phase lags by
        // 0.9 turns along the scarf, which makes the wave travel toward the tip.
        double share = i / 6.0, swing = std::sin((body.pose.wave - share * 0.9) * TURN) * share * 1.5;
        // The scarf hangs the same way however the body is turned.
        Vec3 next = body.at(from, 2) + Vec3{body.side * (end.x * share + across.x * swing),
                                            end.y * share + across.y * swing, -share * 3};
        // Each piece starts where the last one ended, while the scarf gets thinner, darker and
        // sinks back from z = 2 to z = -1.
        d.capsule(last, next, 1.5 - share * 0.5, 1.4 - share * 0.5, {suit.scarf, 0.06 - share * 0.1});
        last = next;
    }
}

void face(Drawing& d, const Figure& body, const Suit& suit) {
    // From the side the face moves toward the front of the hood; otherwise it stays in the middle.
    Spot ahead = body.pose.seen == Seen::Side ? Spot{1.5, 0.3} : Spot{0, 0.4};
    d.ball(body.at(body.head + ahead, 9), {2.7, 2.1, 1}, {RUBBER, -0.3});
    for (double eye : {-1.0, 1.0}) {
        Vec3 spot =
            body.at(body.head + ahead + Spot{eye * 1.1 + (body.pose.seen == Seen::Side ? 0.5 : 0), 0});
        // Each eye is a single pixel, so its place is rounded down to whole coordinates. The skin
        // with the LEAF scarf gets eyes of another colour.
        d.dot(int(std::floor(spot.x)), int(std::floor(spot.y)), suit.scarf == LEAF ? BEACON : LAMP, 7);
    }
}

void hat(Drawing& d, const Figure& body, Hat kind) {
    // Places are relative to the head, so a hat follows the head's position and the turn of the
    // body, but doesn't tilt with the lean.
    auto part = [&](Spot from, Spot to, double z, double thick, double thin, Ink ink) {
        d.capsule(body.at(body.head + from, z), body.at(body.head + to, z), thick, thin, ink);
    };
    if (kind == Hat::Straw) {
        part({-5.4, -1.6}, {5.4, -1.6}, 11, 0.9, 0.9, {SAND, -0.02});
        part({0, -2.4}, {0, -5.4}, 11, 3.2, 0.6, {SAND, 0.12});
    }
    // Ears and crescent are symmetrical, so one pass draws each half.
    for (double side : {-1.0, 1.0}) {
        if (kind == Hat::Ears)
            part({side * 2.6, -2.4}, {side * 3.6, -6.4}, 6, 1.6, 0.4, {CRYSTAL, 0.16, 0.4});
        if (kind == Hat::Crescent) {
            part({0, -2.6}, {side * 3.4, -4}, 11, 0.9, 0.8, {BRASS, 0.2, 0.6});
            // Begins at the end of the piece before, with the same thickness of 0.8, so that the
            // horn has no gap.
            part({side * 3.4, -4}, {side * 4.4, -7.6}, 11, 0.8, 0.3, {BRASS, 0.26, 0.6});
        }
    }
}

// The curled-up body ignores hip, hands and feet of the pose. The hood sits off the centre, which
// makes the rotation visible.
void ball(Drawing& d, const Figure& body, const Suit& suit) {
    d.ball(body.at({0, -8}, 2), {6.4, 6.2, 5}, {suit.cloth, 0.08, 0.2});
    d.ball(body.at({1.6, -11}, 5), {4.4, 3.8, 4}, {suit.hood, 0.06, 0.25});
    limb(d, body, {3, -5}, {-3.5, -4.4}, 0, 8, {suit.cloth, 0.25}, 1.5);
    scarf(d, body, suit, {-2, -12});
}

void jumper(Drawing& d, const Suit& suit, const Pose& pose, int side) {
    Figure body(pose, side);
    // Has to come before the limbs, as a rolled pose leaves them at their defaults.
    if (pose.rolled) return ball(d, body, suit);
    bool isBack = pose.seen == Seen::Back;
    double knee = pose.seen == Seen::Side ? 1.7 : 0;
    for (int i : {0, 1}) {
        // The limbs of index 0 lie behind the trunk, which is at z = 1, and those of index 1 in
        // front of it; the lighter shade helps to tell them apart.
        double z = i == 0 ? -2 : 3, light = i == 0 ? 0.08 : 0.24;
        // From the side both knees point ahead. From the front or back the legs bow outward, one
        // to each side.
        limb(d, body, pose.hip, pose.feet[i],
             pose.seen == Seen::Side ? knee
             : i == 0                ? -1
                                     : 1,
             z, {suit.cloth, light}, 1.6);
        Spot toe = pose.seen == Seen::Side ? Spot{1.5, 0.1} : Spot{0, 0.1};
        d.capsule(body.at(pose.feet[i], z), body.at(pose.feet[i] + toe, z), 1.15, 1, {suit.hood, -0.12});
        // From the side both arms start at the same shoulder; otherwise i * 3.6 - 1.8 puts them
        // 1.8 pixels to the left and right of it.
        limb(d, body, body.shoulder + Spot{pose.seen == Seen::Side ? 0 : i * 3.6 - 1.8, 0.4}, pose.hands[i],
             pose.seen == Seen::Side ? -0.8 : 0, z + 2, {suit.cloth, light + 0.04}, 1.3);
        d.ball(body.at(pose.hands[i], z + 3), {1.25, 1.25, 1}, {suit.hood, 0.12});
    }
    d.capsule(body.at(pose.hip, 1), body.at(body.shoulder, 1), 2.1, 2.7, {suit.cloth, 0.14, 0.2});
    // The hook is on the back, so it lies in front of everything at z = 8 when seen from behind,
    // and behind the trunk otherwise.
    d.ring(body.at(body.back(), isBack ? 8 : -3), {2.6, 2.6}, 0.9, {suit.hook, 0.15, 0.5}, 0.4, 5.2);
    d.ball(body.at(body.head, 5), {3.9, 3.7, 4}, {suit.hood, 0.06, 0.25});
    d.capsule(body.at(body.head + Spot{-1.2, -2.2}, 4), body.at(body.head + Spot{-3.6, -3.6}, 3), 1.6, 0.5,
              {suit.hood, 0.02});
    d.capsule(body.at(body.shoulder + Spot{-1.6, -0.6}, 7), body.at(body.shoulder + Spot{1.8, -0.6}, 7), 1.2,
              1.2, {suit.scarf, 0.1});
    scarf(d, body, suit, body.shoulder + Spot{-1.5, -0.6});
    if (!isBack) face(d, body, suit);
    hat(d, body, suit.hat);
}

// Drawn with the same poses and picture size as the jumper, so that its frames fit over the
// jumper's at the place where the hook is.
void star(Drawing& d, const Pose& pose, int side) {
    Figure body(pose, side);
    Vec3 middle = body.at(body.back(), 0);
    for (int i = 0; i < 4; ++i) {
        // The half step puts the tips on the diagonals. They are added in the picture and bypass
        // at(), so the turn has to be mirrored here with `side`.
        double angle = (i + 0.5) * TURN / 4 + side * pose.turn;
        Vec3 tip{std::cos(angle) * 6.4, std::sin(angle) * 6.4, 0};
        d.capsule(middle, middle + tip, 2.1, 0.4, {STEEL, 0.16, 0.7});
    }
    d.ball(middle + Vec3{0, 0, 3}, {1.5, 1.5, 1}, {LAMP, 0.2, 0, true});
}

// ---- poses of its motions; t runs from 0 to 1 during the animation ----

double between(double from, double to, double share) {
    // Outside 0 to 1 the value stays at the nearer end. Poses rely on this to finish a movement
    // early and hold it, or to start it late.
    return from + (to - from) * std::clamp(share, 0.0, 1.0);
}

Pose idle(double t) {
    double breath = std::sin(t * TURN) * 0.5;
    // The feet stay put while the hip moves by a quarter of a pixel and the hands by half a pixel.
    return {.hip = {0, -7.6 + breath * 0.5},
            .lean = 0.12,
            .feet = {{-2.4, -1}, {1.8, -1}},
            .hands = {{-2.6, -7.6 + breath}, {3.6, -8 + breath}},
            .scarf = {-7, 3.5 + breath},
            .wave = t};
}
// Running. A foot touches the ground at t = 0 and at t = 0.5.
Pose run(double t) {
    // The hip is lowest, at -7.2, when a foot touches the ground, and highest, at -8.4, halfway
    // between; so it bounces twice in a cycle.
    Pose pose{.hip = {0, -7.2 - std::abs(std::sin(t * TURN)) * 1.2},
              .lean = 0.42,
              .scarf = {-13, -1.5},
              .wave = t * 2};
    for (int i : {0, 1}) {
        double angle = (t + i * 0.5) * TURN;
        // For half of the cycle the foot glides back along the ground from x = 5 to -6.2; then the
        // sine is negative and it swings forward, lifted by up to 4.6 pixels.
        pose.feet[i] = {std::cos(angle) * 5.6 - 0.6, -1 - std::max(0.0, -std::sin(angle)) * 4.6};
        // The hand swings against the foot of the same index: it is at x = -4 when the foot is at
        // 5. It rises while it is in front.
        pose.hands[i] = {1 - std::cos(angle) * 5, -9 - std::max(0.0, -std::cos(angle)) * 2};
    }
    return pose;
}
Pose jump(double t) {
    // The stretch out of the crouch is over at t = 0.45; the rest of the animation holds the pose,
    // with only the scarf moving.
    double up = std::clamp(t * 2.2, 0.0, 1.0);
    return {.hip = {0, between(-5, -9, up)},
            .lean = between(0.6, 0.15, up),
            .feet = {{between(-2.5, -4.5, up), between(-1, -1.6, up)},
                     {between(2.5, 3, up), between(-1, -5, up)}},
            .hands = {{between(-5, -3.5, up), between(-6, -7, up)},
                      {between(-3, 4.5, up), between(-5, -18.5, up)}},
            .scarf = {-5 - up, between(1, 10, up)},
            .wave = t};
}
// One full turn per cycle, so the end joins the beginning.
Pose roll(double t) { return {.scarf = {-9, 3}, .wave = t, .turn = t * TURN, .rolled = true}; }

// Sliding down a wall, which is 6 pixels ahead.
Pose slide(double t) {
    double jolt = std::sin(t * TURN) * 0.4;
    // The front hand has no jolt: at x = 4.9, with its radius of 1.25, it just reaches the wall.
    // The scarf points up, as the jumper moves down.
    return {.hip = {-0.6, -6.4 + jolt * 0.5},
            .lean = 0.05,
            .feet = {{3.6, -1.2 + jolt}, {3.9, -5 - jolt}},
            .hands = {{-5, -10.5 + jolt}, {4.9, -18.5}},
            .scarf = {-4.5, -11},
            .wave = t};
}
Pose pullUp(double t) {
    // Goes from 0 to 1 and back without a jerk. The hands sink by 3 pixels while the hip rises by
    // 1, which looks like pulling.
    double up = (1 - std::cos(t * TURN)) / 2;
    return {.hip = {0, -7 - up},
            .lean = 0.2 + up * 0.25,
            .feet = {{3.4, -1 - up * 2}, {3.6, -3.6 + up * 2}},
            .hands = {{4.4, -20 + up * 3}, {5, -19 + up * 3}},
            .scarf = {-6, 8},
            .wave = t};
}
Pose fallFront(double t) {
    // The arms flap in opposite directions, and so do the feet.
    double flap = std::sin(t * TURN);
    return {.hip = {0, -8.4},
            .feet = {{-2.6, -1.4 + flap * 0.6}, {2.6, -2.4 - flap * 0.6}},
            .hands = {{-6.4, -14.5 + flap}, {6.4, -14.5 - flap}},
            .scarf = {3, -12},
            .wave = t,
            .seen = Seen::Front};
}
Pose fallSide(double t) {
    double flap = std::sin(t * TURN);
    return {.hip = {0, -8.2},
            .lean = 0.2,
            .feet = {{-4, -2.4 + flap * 0.5}, {2.6, -2 - flap * 0.5}},
            .hands = {{-5.4, -14 + flap}, {5, -14.5 - flap}},
            .scarf = {-7, -10},
            .wave = t};
}
Pose dive(double t) { // head first
    // Half a turn around the height of -9.5 swaps head and feet. The scarf isn't turned with the
    // body, so its end at y = -13 still streams upward.
    double flap = std::sin(t * TURN) * 0.5;
    return {.hip = {0, -8.4},
            .feet = {{-1.4, -0.5 + flap}, {1.2, 0.4 - flap}},
            .hands = {{-3, -7}, {2.6, -6.6}},
            .scarf = {0, -13},
            .wave = t * 2,
            .turn = TURN / 2};
}
Pose diveAside(double t) {
    Pose pose = dive(t);
    // About 151 degrees, so the body is 29 degrees short of upright on its head, with the head
    // ahead of the feet.
    pose.turn = TURN * 0.42;
    return pose;
}
Pose diveFront(double t) {
    Pose pose = dive(t);
    pose.seen = Seen::Front;
    return pose;
}
Pose flyUp(double t) {
    double sway = std::sin(t * TURN) * 0.5;
    // The arm of index 1 stays stretched up and still, while the feet sway and the scarf hangs
    // down.
    return {.hip = {0, -8.6},
            .feet = {{-1.8, -1 + sway}, {1.6, -0.6 - sway}},
            .hands = {{-3.4, -8}, {4.4, -21.5}},
            .scarf = {-1.5, 12},
            .wave = t,
            .seen = Seen::Front};
}
// Climbing. A hand takes hold at t = 0 and at t = 0.5.
Pose climb(double t) {
    // At 1, the hand of index 0 is high, at -20, and the other low, at -15. Each foot moves
    // against the hand on its own side.
    double reach = std::cos(t * TURN);
    return {.hip = {0, -7.6},
            .feet = {{-2.8, -2.2 + reach * 1.4}, {2.8, -2.2 - reach * 1.4}},
            .hands = {{-5, -17.5 - reach * 2.5}, {5, -17.5 + reach * 2.5}},
            .scarf = {2, 7},
            .wave = t,
            .seen = Seen::Back};
}
Pose climbDown(double t) {
    // The same cycle backward; only the scarf has to change, as it now trails upward.
    Pose pose = climb(1 - t);
    pose.scarf = {2, -9};
    return pose;
}
// Landing. The feet touch the ground at t = 0.5; then the jumper bends its knees and stands up again.
Pose land(double t) {
    // Stays 0 until the feet touch, peaks at 0.9 for t = 0.75, which lowers the hip to -4.76, and
    // returns. The last 0.1 leaves the hip at -7.64, close to the -7.6 of idle().
    double give = t < 0.5 ? 0 : std::sin((t - 0.5) * TURN) * 0.9 + (t > 0.95 ? 0.1 : 0);
    return {.hip = {0, -8 + give * 3.6},
            .lean = 0.1 + give * 0.4,
            .feet = {{-2.6 - give, -1}, {2.2 + give, -1}},
            .hands = {{between(-5, -3.6, t), between(-14, -7, t)}, {between(5, 3.8, t), between(-14, -7, t)}},
            .scarf = {-5, between(-10, 3, t)},
            .wave = t};
}
Pose landFront(double t) {
    Pose pose = land(t);
    // From the front a lean would shift the shoulder sideways instead of forward, so it is
    // removed.
    pose.lean = 0, pose.seen = Seen::Front;
    return pose;
}
// A roll forward that ends on the feet.
Pose rollOut(double t) {
    // The full turn ends exactly at t = 0.6, so the ball is upright when the body unfolds without
    // any turn.
    if (t < 0.6)
        return {
            .scarf = {-9, between(-4, 2, t * 1.6)}, .wave = t * 2, .turn = t / 0.6 * TURN, .rolled = true};
    // Spreads the remaining 0.4 over 0 to 1. Hip, lean and feet end near the values of idle(), for
    // a smooth change to standing.
    double up = (t - 0.6) / 0.4;
    return {.hip = {0, between(-4.6, -7.6, up)},
            .lean = between(0.8, 0.12, up),
            .feet = {{-2.4, -1}, {between(3, 1.8, up), -1}},
            .hands = {{-3, between(-3, -7.6, up)}, {4.2, between(-4, -8, up)}},
            .scarf = {-8, between(-1, 3.5, up)},
            .wave = t * 2};
}

// Throwing a blade: the arm is drawn back, and then swings forward.
Pose throwBlade(double t) {
    // The arm is drawn back until t = 0.25 and cast from there until about 0.63; after that the
    // pose is held.
    double drawn = std::clamp(t * 4, 0.0, 1.0), cast = std::clamp((t - 0.25) * 2.6, 0.0, 1.0);
    Pose pose = idle(0);
    pose.lean = between(-0.18 * drawn, 0.5, cast);
    pose.feet[0] = {-4, -1}, pose.feet[1] = {between(1.8, 4, cast), -1};
    // The inner calls draw the hand back from (3.6, -8) to (-6, -17), and the outer ones carry it
    // on to (8, -11). As the cast starts when the draw is complete, there is no jump between them.
    pose.hands[1] = {between(between(3.6, -6, drawn), 8, cast), between(between(-8, -17, drawn), -11, cast)};
    pose.hands[0] = {between(3, -5, cast), -10};
    pose.scarf = {between(-7, -12, cast), between(3.5, 0, cast)};
    pose.wave = t;
    return pose;
}
// Throwing the big star with both hands, from the hip.
Pose throwStar(double t) {
    double drawn = std::clamp(t * 3, 0.0, 1.0), cast = std::clamp((t - 0.3) * 2.4, 0.0, 1.0);
    // Feet, scarf and wave come from throwBlade with its timing; hip, lean and hands are replaced
    // below.
    Pose pose = throwBlade(t);
    pose.hip.y = between(between(-7.6, -6, drawn), -8, cast);
    pose.lean = between(-0.4 * drawn, 0.65, cast);
    for (int i : {0, 1})
        pose.hands[i] = {between(-6.5 * drawn, 8.5, cast), between(-7 - i, -12 - i * 2, cast)};
    return pose;
}
// Hanging by one hand.
Pose hanging(double t) {
    // Only the wave depends on t, and MOVES gives this pose a single frame, so it is a still
    // picture.
    return {.hip = {-0.6, -8.2},
            .lean = 0.08,
            .feet = {{-2.6, -1.6}, {0.8, -0.4}},
            .hands = {{-4.6, -9}, {1.2, -21.5}},
            .scarf = {-4, 9},
            .wave = t};
}
Pose throwHanging(double t) {
    Pose pose = hanging(t);
    Pose cast = throwBlade(t);
    pose.lean = cast.lean * 0.4;
    // The hand of index 1 keeps its hold, so the other one takes over the path of the throwing
    // hand.
    pose.hands[0] = cast.hands[1];
    return pose;
}

struct Move {
    std::string name; // a name that ends in "_" or contains "*" has a left and a right variant
    int frames;
    double fps;
    Play play;
    Pose (*pose)(double t);
};
// The duration is frames / fps: run_ takes 0.6 seconds for a cycle, and land_ 0.36, so its feet
// touch the ground after 0.18.
const Move MOVES[] = {{"idle", 8, 8, Loop, idle},
                      {"default", 8, 8, Loop, idle},
                      {"run_", 8, 8 / 0.6, Loop, run},
                      {"jump_", 5, 16, Once, jump},
                      {"roll_", 4, 14, Loop, roll},
                      {"slide_", 4, 12, Loop, slide},
                      {"jump_up_", 4, 12, Loop, pullUp},
                      {"fall_front", 4, 12, Loop, fallFront},
                      {"fall_", 4, 12, Loop, fallSide},
                      {"fall_front_fast", 4, 16, Loop, diveFront},
                      {"fall_*_fast", 4, 16, Loop, diveAside},
                      {"fly_up", 4, 10, Loop, flyUp},
                      {"climb_up", 4, 10, Loop, climb},
                      {"climb_down", 4, 10, Loop, climbDown},
                      {"land_front", 6, 3 / 0.18, Once, landFront},
                      {"land_", 6, 3 / 0.18, Once, land},
                      {"landing_from_roll_", 9, 15, Once, rollOut},
                      {"throw_kunai_", 6, 22, Once, throwBlade},
                      {"throw_shuriken_", 5, 16, Once, throwStar},
                      {"shoot_hanging_", 5, 20, Once, throwHanging},
                      {"hanging_", 1, 10, Loop, hanging}};

// Paints all animations, with their variants for both sides.
void paint(Sheet& sheet, const std::function<void(Drawing&, const Pose&, int side)>& figure) {
    for (auto& move : MOVES) {
        // The position of the "*" in the name; it has nothing to do with the blade that star()
        // draws.
        size_t star = move.name.find('*');
        bool hasSides = move.name.ends_with('_') || star != std::string::npos;
        for (int side : {1, -1}) {
            // "run_" becomes "run_right" and "run_left", and "fall_*_fast" becomes
            // "fall_right_fast" and "fall_left_fast".
            std::string name = move.name, way = side > 0 ? "right" : "left";
            if (star != std::string::npos)
                name.replace(star, 1, way);
            else if (hasSides)
                name += way;
            // The lambda holds copies of the figure, the pose function and the side, so it doesn't
            // depend on variables of this loop.
            sheet.animation(name, move.frames, move.fps, move.play)
                .draw([=, pose = move.pose](Drawing& d, double t) { figure(d, pose(t), side); });
            // A name without variants is painted once, facing right; a second pass would add the
            // same name again.
            if (!hasSides) break;
        }
    }
}

// The icon for the panel where players choose the jumper is smaller than its animations, which need space for
// jumps.
constexpr int ICON_SIZE = 32;
void sign(Drawing& d, const Suit& suit) {
    // The icon shows columns 6 to 37 and rows 2 to 33 of the whole picture, so the feet at 28 end
    // up at 26.
    constexpr int LEFT = (WIDTH - ICON_SIZE) / 2, TOP = 2;
    Drawing whole(WIDTH, HEIGHT);
    jumper(whole, suit, idle(0), 1);
    auto pixels = whole.develop();
    // The pixels lie row by row: the icon's first one is at 2 * 44 + 6 = 94.
    d.fill([&](int x, int y) { return pixels[size_t((y + TOP) * WIDTH + x + LEFT)]; });
}

const Recipe RECIPE([](Album& album) {
    for (int look = 0; look < 16; ++look) {
        // Look 6, for example, is skin 6 / 4 = 1 with colour 6 % 4 = 2.
        Suit suit = SKINS[look / 4];
        suit.hood = PLAYER[look % 4];
        // One icon per skin is enough, painted with the first player's colour.
        if (look % 4 == 0)
            album.picture("../../icons/loadout_tarrow3-skin" + std::to_string(look / 4), ICON_SIZE, ICON_SIZE,
                          [=](Drawing& d) { sign(d, suit); });
        std::string name =
            "spriteframes-skin" + std::to_string(look / 4) + "-color" + std::to_string(look % 4);
        paint(album.sheet(name, WIDTH, HEIGHT),
              [suit](Drawing& d, const Pose& pose, int side) { jumper(d, suit, pose, side); });
    }
    // The star doesn't depend on the suit, so all looks share one sheet.
    paint(album.sheet("star", WIDTH, HEIGHT), star);
    album.sheet("dust", 8, 8).animation("default", 6, 14, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        // The puff grows from 0.9 to 2.5 at about t = 0.65, and then shrinks a little.
        double size = 0.9 + 1.6 * std::sin(t * 2.4);
        // From t = 0.95 on nothing is drawn, so a frame that late is empty and no puff is left
        // behind.
        if (t < 0.95) d.ball({4, 4, 0}, {size, size * 0.85, 1}, {SMOKE, 0.2 - t * 0.25, 0, true});
    });
});
} // namespace
