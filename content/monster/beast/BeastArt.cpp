// The beast: low and fast, with a mane of spines. It rears to roar, and hits with both arms.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// One full turn in radians, so that the phases and t can count in turns from 0 to 1.
constexpr double TURN = 2 * std::numbers::pi;
// y grows downward. With these values a standing beast has its hips at x = 25, y = 39, and its
// feet near y = 52 in a picture 56 pixels high.
constexpr double X = 34, GROUND = 52;

// The recipes below name these fields in designated initializers, which must follow the order of
// declaration, so moving a field breaks them. What a recipe leaves out keeps its default.
struct Pose {
    double run = 0, stride = 7; // run: phase of its legs, 0 to 1; stride: length of a step
    double rear = 0, up = 0;    // rear: 1 when it stands on its hind legs; up: height above the ground
    double near = 0, far = 0;   // height of the near and the far arm: 0 on the ground, 1 above the head
    // tilt is in radians, and a positive one turns the head end down. sink moves the hips, feet
    // and hands down in pixels, while the ground line stays where it is.
    double jaw = 0.2, bristle = 0, tilt = 0, sink = 0;
    bool awake = true;
};

void beast(Drawing& d, const Pose& p) {
    // Rearing turns the body upward around the hips: rear = 1 gives -0.95 rad, or about 54
    // degrees.
    double turn = p.tilt - p.rear * 0.95, c = std::cos(turn), s = std::sin(turn);
    double hipX = X - 9 + p.rear * 5, hipY = GROUND - 13 - p.up + p.sink;
    d.bottom = p.up > 0 ? 1e9 : GROUND;
    // Turns a place on the body, counted from the hips with x forward and y down, into a place in
    // the picture. z passes through unchanged.
    auto at = [&](double x, double y, double z) {
        return Vec3{hipX + x * c - y * s, hipY + x * s + y * c, z};
    };
    // The foot is raised while run + phase lies between 0.5 and 1, which is when the cosine
    // carries it forward. In the other half it slides back along the ground. At 0.75 the swing is
    // 0 and the lift is at its full 4 pixels.
    auto hind = [&](double phase, double z, double shade) {
        double swing = std::cos((p.run + phase) * TURN),
               lift = std::max(0.0, -std::sin((p.run + phase) * TURN));
        // The foot is placed from the hips and GROUND, not through `at`, so it stays on the ground
        // when the body tilts or rears.
        Vec3 hip = at(0, 2, z), foot{hipX - 2 + swing * p.stride, GROUND - 1.6 - lift * 4 + p.sink, z};
        // In the air there is no ground to stand on, so the leg trails behind the body and turns
        // with it.
        if (p.up > 0) foot = at(-8 - p.up * 0.1, 8, z);
        Vec3 knee = (hip + foot) * 0.5 + Vec3{3.5, -1, 0};
        d.capsule(hip, knee, 4, 3, {HIDE, shade});
        d.capsule(knee, foot, 2.6, 1.8, {HIDE, shade});
    };
    // Moves like `hind`, but the later cases replace the hand: first the tucked arm of a jump,
    // then the raised arm of a reared beast, which wins if both apply. The step shrinks as rear
    // grows.
    auto arm = [&](double phase, double raised, double z, double shade) {
        double swing = std::cos((p.run + phase) * TURN),
               lift = std::max(0.0, -std::sin((p.run + phase) * TURN));
        Vec3 shoulder = at(18, 0, z),
             hand{shoulder.x + 3 + swing * p.stride * (1 - p.rear), GROUND - 2.4 - lift * 5 + p.sink, z};
        if (p.up > 0) hand = at(29, 5, z);
        // raised = 1 gives an angle of 0.5 rad, which puts the hand about 7 pixels before and 13
        // above the shoulder. raised = 0 gives 2.4 rad: about 9 before and 11 below. Up to rear =
        // 0.05, near and far have no effect.
        if (p.rear > 0.05) // the arm that swings down over its head
            hand = shoulder +
                   Vec3{std::sin(0.5 + (1 - raised) * 1.9) * 14, -std::cos(0.5 + (1 - raised) * 1.9) * 15, 0};
        Vec3 elbow = (shoulder + hand) * 0.5 + Vec3{-2, 1, 0};
        d.capsule(shoulder, elbow, 3.8, 3, {HIDE, shade});
        d.capsule(elbow, hand, 2.8, 3, {HIDE, shade});
        d.ball(hand, {3.6, 3.2, 3}, {SHELL, shade + 0.12, 0.3});
    };
    // The two arms run at nearly the same phase (0.45 and 0.6), and so do the hind legs (0.1 and
    // 0), about half a cycle apart from the arms. That makes the gallop. The far limbs have a
    // negative z and a darker shade.
    arm(0.45, p.far, -10, -0.18);
    hind(0.1, -10, -0.18);
    d.capsule(at(0, 0, 0), at(18, -1, 0), 6.4, 8, {HIDE, 0.02, 0.2});
    for (int spine = 0; spine < 8; ++spine) { // spines that stand up when it roars
        // A lean of 0.9 rad lays the spines back; at bristle = 1 it is 0.2, so they stand nearly
        // upright and are 3 pixels longer. They also grow toward the neck, and alternate between z
        // = 4 and z = -3.
        double x = 1 + spine * 2.9, lean = 0.9 - p.bristle * 0.7,
               length = 7 + (spine % 2) * 2 + spine * 0.5 + p.bristle * 3;
        d.capsule(at(x, -4.5, 4.0 - spine % 2 * 7),
                  at(x - std::sin(lean) * length, -4.5 - std::cos(lean) * length, 4.0 - spine % 2 * 7), 1.9,
                  0.4, {SHELL, 0.05 + spine % 2 * 0.1, 0.3});
    }
    // Takes back most of the turn from rearing: -0.95 + 0.8 leaves -0.15 rad at rear = 1, so the
    // head keeps looking ahead while the body stands up.
    double look = p.rear * 0.8;
    auto head = [&](double x, double y, double z) {
        Vec3 neck = at(24, -2, z);
        return Vec3{neck.x + x * std::cos(turn + look) - y * std::sin(turn + look),
                    neck.y + x * std::sin(turn + look) + y * std::cos(turn + look), z};
    };
    d.ball(head(1, 0, 8), {5.4, 4.8, 5}, {HIDE, 0.1, 0.25}, turn + look);
    // The upper jaw rises and the lower one drops as `jaw` grows, and the lower tip moves
    // furthest: from 3.6 at jaw = 0.2 to 8.4 at the 1.4 of a full roar.
    d.capsule(head(3, 1 - p.jaw * 1.5, 9), head(8.5, 0.5 - p.jaw * 2.5, 9), 2.8, 1.8, {HIDE, 0.08, 0.2});
    d.capsule(head(2, 3.2 + p.jaw, 8), head(7.5, 2.8 + p.jaw * 4, 8), 2, 1.3, {HIDE, -0.05, 0.2});
    // The glowing throat needs a jaw above 0.5, so the attack, with exactly 0.5, doesn't show it.
    if (p.jaw > 0.5)
        d.capsule(head(3.5, 2, 10), head(7, 1.8 + p.jaw, 10), 1.2, p.jaw * 1.3, {SLIME, 0.2, 0, true});
    // The fangs move up with the upper jaw, as their y falls when `jaw` grows.
    for (double fang : {5.5, 8.0})
        d.capsule(head(fang, 1.4 - p.jaw * 2, 12), head(fang, 3.6 - p.jaw * 1.6, 12), 0.8, 0.3, {BONE, 0.25});
    if (p.awake) d.ball(head(2.4, -2, 13), {1.3, 1.1, 1}, {DANGER, -0.08, 0, true});
    hind(0, 10, 0.04);
    arm(0.6, p.near, 14, 0.06);
    // Lifts the limit again, so that it doesn't stay at the ground line after this call.
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("beast", 80, 56);
    // Tilt and sink go through one cycle per stride, like the legs, so the last frame runs on into
    // the first without a jerk.
    sheet.animation("run", 8, 15).draw([](Drawing& d, double t) {
        beast(d, {.run = t,
                  .stride = 10,
                  .tilt = std::sin(t * TURN) * 0.12,
                  .sink = -1 + std::cos(t * TURN) * 1.4});
    });
    sheet.animation("walk", 8, 9).draw([](Drawing& d, double t) {
        beast(d, {.run = t, .stride = 6, .tilt = 0.12});
    });
    sheet.animation("threaten", 14, 11, Once).draw([](Drawing& d, double t) {
        // It is up between two moments on all fours: the sine is back at 0 at t = 0.87. Since it
        // is multiplied by 1.3 and capped, the beast stays at its full height for a while. The
        // roar swells from t = 0.2 to 0.4 and fades from 0.775 to 0.9, within that time.
        double up = std::sin(std::min(1.0, t * 1.15) * TURN / 2),
               roar = std::clamp((t - 0.2) * 5, 0.0, 1.0) * std::clamp((0.9 - t) * 8, 0.0, 1.0);
        beast(d, {.run = 0.2,
                  .rear = std::min(1.0, up * 1.3) * 0.85,
                  .near = 0.35,
                  .far = 0.45,
                  .jaw = 0.2 + roar * 1.2,
                  .bristle = roar,
                  .tilt = roar * std::sin(t * 60) * 0.05});
    });
    // The beast leaves the ground after 0.4 s and lands on the hull after 1.1 s.
    sheet.animation("jump", 14, 10, Once).draw([](Drawing& d, double t) {
        // 14 frames at 10 per second start between 0 and 1.3 s, so s is the time in seconds and
        // can be compared with the 0.4 and 1.1 above.
        double s = t * 1.3;
        // It crouches before the leap: the sine takes it 4 pixels down at s = 0.2 and back up at
        // 0.4.
        if (s < 0.4)
            return beast(
                d,
                {.run = 0.25, .stride = 4, .tilt = -0.1 - s * 0.6, .sink = std::sin(s / 0.4 * TURN / 2) * 4});
        // Any `up` above 0 selects the tucked limbs; the picture itself rises by just 2 pixels.
        // The tilt goes from about -0.5 rad, nose up, to nose down before it lands.
        if (s < 1.1) return beast(d, {.up = 2, .jaw = 0.9, .bristle = 0.5, .tilt = (s - 0.75) * 1.5});
        // It rises to rear = 0.6 by the last frame, close to the stance of the attack that
        // follows.
        beast(d, {.run = 0.25,
                  .stride = 5,
                  .rear = (s - 1.1) * 3,
                  .near = 0.5,
                  .far = 0.6,
                  .jaw = 0.6,
                  .sink = (1.3 - s) * 8});
    });
    // One arm comes down in frame 3, the other in frame 8.
    sheet.animation("attack", 10, 11).draw([](Drawing& d, double t) {
        // The height of one arm over ten frames: it is lifted slowly, is highest in frame 2 and
        // drops to 0 within one frame. The strike has to stay at index 3 for the frames named
        // above.
        constexpr double RAISED[10] = {0.6, 0.95, 1.05, 0, -0.05, 0.05, 0.2, 0.35, 0.5, 0.55};
        // Rounds, as t * 10 may come out slightly below a whole number and would then be cut to
        // the frame before. The index must stay below 10.
        int i = int(t * 10 + 0.5);
        // The far arm is five frames ahead in the same table: in frame 8 it reads index 13 % 10 =
        // 3, the strike, while the near arm is at 0.5.
        double near = RAISED[i], far = RAISED[(i + 5) % 10];
        // The body rises with the higher arm: in frame 2 that is 0.55 + 0.3 * 1.05, or about 0.87.
        beast(d, {.run = 0.25,
                  .stride = 4,
                  .rear = 0.55 + 0.3 * std::max(near, far),
                  .near = near,
                  .far = far,
                  .jaw = 0.5,
                  .bristle = 0.4});
    });
    // Draws the same flinch on all fours or reared, so that it fits what the beast was doing. The
    // inner lambda copies `rear`, which is gone once this helper returns.
    auto hit = [&](const char* name, double rear) {
        sheet.animation(name, 4, 12).draw([=](Drawing& d, double t) {
            double shake = std::sin(t * TURN);
            // The eye is shut in the second half, so it blinks as the animation repeats.
            beast(d, {.run = 0.25,
                      .stride = 4,
                      .rear = rear,
                      .near = 0.6,
                      .far = 0.4,
                      .jaw = 0.9,
                      .tilt = -0.1 + shake * 0.06,
                      .sink = shake,
                      .awake = t < 0.5});
        });
    };
    hit("hit_run", 0);
    hit("hit_attack", 0.7);
    // The beast rolls over its shoulder and sinks into the ground.
    auto die = [&](const char* name, double rear) {
        sheet.animation(name, 10, 12, Once).draw([=](Drawing& d, double t) {
            // The last frame stays empty, so no body is left when the animation stops.
            if (t >= 1) return;
            // The fall is complete at t = 0.45. From then on rear is 0 in both versions, and they
            // look the same while the beast sinks 50 pixels per unit of t.
            double fall = std::min(1.0, t * 2.2);
            beast(d, {.run = 0.2 + t,
                      .stride = 5,
                      .rear = rear * (1 - fall),
                      .near = 0.5,
                      .far = 0.5,
                      .jaw = 1 - t,
                      .bristle = 0.3,
                      .tilt = fall * 0.35,
                      .sink = fall * 5 + std::max(0.0, t - 0.45) * 50,
                      .awake = t < 0.2});
        });
    };
    die("die_run", 0);
    die("die_attack", 0.7);
});
} // namespace
