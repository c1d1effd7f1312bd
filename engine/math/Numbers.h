// Arithmetic with numbers and angles.
#pragma once
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>

constexpr double PI = 3.14159265358979323846, TAU = 2 * PI;
constexpr double DEGREE = PI / 180; // 45 * DEGREE is 45 degrees in radians

// The next three functions don't clamp: a share below 0 or above 1 gives a value beyond the ends.
using std::lerp; // (from, to, share); the standard one, as our own would clash with math.h
constexpr double inverseLerp(double from, double to, double x) { // 0 if both ends are equal
    return from == to ? 0 : (x - from) / (to - from);
}
constexpr double remap(double x, double from, double to, double newFrom, double newTo) {
    return lerp(newFrom, newTo, inverseLerp(from, to, x));
}

constexpr double clamp(double x, double least, double most) {
    return x < least ? least : x > most ? most : x;
}
template <std::integral T> constexpr T clamp(T x, T least, T most) {
    return x < least ? least : x > most ? most : x;
}
constexpr int sign(double x) { return (x > 0) - (x < 0); }
constexpr bool nearly(double a, double b) { return a == b || (a - b < 0.00001 && b - a < 0.00001); }

// Cuts a real toward zero. NaN gives 0, a number beyond the type's limits the nearest limit.
template <std::integral T = int> constexpr T cut(double x) {
    using Limits = std::numeric_limits<T>;
    return x != x                       ? T(0)
           : x <= double(Limits::min()) ? Limits::min()
           : x >= double(Limits::max()) ? Limits::max()
                                        : T(x);
}
template <std::integral T = int> T roundHalfAway(double x) { return cut<T>(std::round(x)); } // -2.5 gives -3

inline double snapped(double x, double step) { return step == 0 ? x : std::round(x / step) * step; }
constexpr double moveToward(double from, double to, double distance) {
    return from < to ? (to - from <= distance ? to : from + distance)
                     : (from - to <= distance ? to : from - distance);
}

// Adds or subtracts the span until from <= x < to; negative numbers work too.
inline double wrap(double x, double from, double to) {
    double span = to - from;
    if (span == 0) return from;
    double folded = x - span * std::floor((x - from) / span);
    return folded < to ? folded : from; // rounding may give `to` itself, which is outside
}
template <std::signed_integral T> constexpr T wrap(T x, T from, T to) {
    T span = to - from;
    if (span == 0) return from;
    T rest = (x - from) % span;
    return from + (rest < 0 ? rest + span : rest);
}

inline double wrapAngle(double angle) { return wrap(angle, -PI, PI); }
inline double angleDifference(double from, double to) { return wrapAngle(to - from); } // the shorter way
inline double lerpAngle(double from, double to, double share) {
    return from + angleDifference(from, to) * share;
}

// Shares for a lerp toward a goal. The lerp is repeated each frame, and is about as fast at any frame rate:
//   zoom = lerp(zoom, goalZoom, perFrame(0.1, dt));   a tenth of the way each frame, at 60 frames a second
//   tilt = lerpAngle(tilt, goalTilt, atRate(15, dt)); a long frame arrives, but never overshoots
inline double perFrame(double share, double dt) { return share < 1 ? 1 - std::pow(1 - share, 60 * dt) : 1; }
constexpr double atRate(double rate, double dt) { return rate * dt < 1 ? rate * dt : 1; }
