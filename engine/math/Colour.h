// Red, green, blue and opacity, from 0 to 1. As a tint, numbers above 1 brighten; a shader may give the four
// numbers any other meaning.
#pragma once
#include "engine/math/Numbers.h"
#include <string>
#include <string_view>

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Colour() = default;
    constexpr Colour(double r, double g, double b, double a = 1)
        : r(float(r)), g(float(g)), b(float(b)), a(float(a)) {}
    static Colour fromBytes(int r, int g, int b, int a = 255) {
        return {r / 255.0, g / 255.0, b / 255.0, a / 255.0};
    }
    static Colour fromHex(std::string_view text);   // "#rrggbb" or "rrggbbaa"; white if neither
    std::string toHex(bool withAlpha = true) const; // "rrggbbaa"
    // The hue goes round the circle of colours, from red at 0 to red at 1.
    static Colour fromHsv(double hue, double saturation, double value, double alpha = 1);

    constexpr Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Colour operator*(double k) const { return {r * k, g * k, b * k, a * k}; }
    constexpr Colour operator+(const Colour& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Colour operator-(const Colour& o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr bool operator==(const Colour&) const = default;

    constexpr Colour lerp(const Colour& to, double share) const { return *this + (to - *this) * share; }
    constexpr Colour withAlpha(double alpha) const { return {r, g, b, alpha}; }
    constexpr Colour lightened(double share) const {
        return {r + (1 - r) * share, g + (1 - g) * share, b + (1 - b) * share, a};
    }
    constexpr Colour darkened(double share) const {
        return {r * (1 - share), g * (1 - share), b * (1 - share), a};
    }
    double hue() const;
    double saturation() const;
    double value() const;

    static const Colour WHITE, BLACK, CLEAR;
};
inline constexpr Colour Colour::WHITE{1, 1, 1}, Colour::BLACK{0, 0, 0}, Colour::CLEAR{0, 0, 0, 0};
constexpr bool nearly(const Colour& a, const Colour& b) {
    return nearly(a.r, b.r) && nearly(a.g, b.g) && nearly(a.b, b.b) && nearly(a.a, b.a);
}
