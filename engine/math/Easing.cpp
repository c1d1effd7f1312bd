/*
 * Turns a tween's even progress into an eased one. `eased` settles both ends itself, then makes
 * each way by mirroring, halving and joining the curves of `in`. `ease` stands apart: it bends a
 * power curve by its shape alone.
 */
#include "engine/math/Easing.h"
#include "engine/math/Numbers.h"

namespace {
double bounce(double t) { // a bouncing ball, played backwards
    t = 1 - t;
    // G * FALL * FALL is 1, so neighbouring parabolas meet at height 1, which is 0 in the result.
    constexpr double G = 7.5625, FALL = 1 / 2.75;
    double height = t < FALL         ? G * t * t
                    : t < 2 * FALL   ? G * (t - 1.5 * FALL) * (t - 1.5 * FALL) + 0.75
                    : t < 2.5 * FALL ? G * (t - 2.25 * FALL) * (t - 2.25 * FALL) + 0.9375
                                     : G * (t - 2.625 * FALL) * (t - 2.625 * FALL) + 0.984375;
    return 1 - height;
}

// The curves for Way::In; the other ways are made from them.
double in(double t, Easing easing) {
    switch (easing) {
    case Easing::Linear: return t;
    case Easing::Sine: return 1 - std::cos(t * PI / 2);
    case Easing::Quad: return t * t;
    case Easing::Cubic: return t * t * t;
    case Easing::Quart: return t * t * t * t;
    case Easing::Quint: return t * t * t * t * t;
    case Easing::Expo: return (std::exp2(10 * t) - 1) / 1023;
    case Easing::Circular: return 1 - std::sqrt(1 - t * t);
    // At 0 this gives about -0.0005, so `eased` must return the ends itself.
    case Easing::Elastic: return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075) * TAU / 0.3);
    case Easing::Back: return t * t * (2.70158 * t - 1.70158); // first goes back by a tenth
    case Easing::Bounce: return bounce(t);
    }
    return t;
}
} // namespace

double eased(double share, Easing easing, Way way) {
    // Written this way round, the test also turns NaN into 0.
    if (!(share > 0)) return 0;
    if (share >= 1) return 1;
    auto out = [easing](double t) { return 1 - in(1 - t, easing); };
    switch (way) {
    case Way::In: return in(share, easing);
    case Way::Out: return out(share);
    // Quad at 0.25 gives 0.5 * 0.5 / 2 = 0.125, and at 0.75 the mirrored 0.875.
    case Way::InOut: return share < 0.5 ? in(2 * share, easing) / 2 : 0.5 + out(2 * share - 1) / 2;
    case Way::OutIn: return share < 0.5 ? out(2 * share) / 2 : 0.5 + in(2 * share - 1, easing) / 2;
    }
    return share;
}

double ease(double share, double shape) {
    share = clamp(share, 0, 1);
    if (shape == 0) return 0;
    if (shape >= 1) return std::pow(share, shape);
    // The mirrored power curve: shape 0.5 at share 0.5 gives 1 - 0.25 = 0.75.
    if (shape > 0) return 1 - std::pow(1 - share, 1 / shape);
    return share < 0.5 ? std::pow(2 * share, -shape) / 2 : 1 - std::pow(2 - 2 * share, -shape) / 2;
}
