// Points, distances and directions. x grows to the right and y down, in pixels;
// angle 0 points right and positive angles turn clockwise on the screen.
#pragma once
#include "engine/math/Numbers.h"

// Declared ahead because a constructor of Vec2 takes one by reference; its body follows at the
// end, where both types are complete.
struct Vec2i;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2() = default;
    // Takes doubles, so that the operators below can return double results in braces without a
    // narrowing error. Rounding to float happens here.
    constexpr Vec2(double x, double y) : x(float(x)), y(float(y)) {}
    constexpr explicit Vec2(const Vec2i& cell);
    static Vec2 fromAngle(double angle) { return {std::cos(angle), std::sin(angle)}; }

    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(Vec2 o) const { return {x / o.x, y / o.y}; }
    constexpr Vec2 operator*(double k) const { return {x * k, y * k}; }
    constexpr Vec2 operator/(double k) const { return {x / k, y / k}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(double k) { return *this = *this * k; }
    constexpr Vec2& operator/=(double k) { return *this = *this / k; }
    constexpr bool operator==(const Vec2&) const = default;

    double length() const { return std::sqrt(lengthSquared()); }
    // Widened before multiplying: 1e20 squared is beyond the range of a float, but not of a
    // double.
    constexpr double lengthSquared() const { return double(x) * x + double(y) * y; }
    double distanceTo(Vec2 o) const { return (o - *this).length(); }
    constexpr double distanceSquaredTo(Vec2 o) const { return (o - *this).lengthSquared(); }
    constexpr double dot(Vec2 o) const { return double(x) * o.x + double(y) * o.y; }
    // Above 0 if `o` lies clockwise from this on the screen: RIGHT.cross(DOWN) is 1 * 1 - 0 * 0 =
    // 1.
    constexpr double cross(Vec2 o) const { return double(x) * o.y - double(y) * o.x; }

    double angle() const { return std::atan2(y, x); }
    // The turn that leads from this direction to that of `o`, between -π and π. Lengths cancel
    // out, so neither vector has to be normalized. From RIGHT to UP, cross is -1 and dot is 0,
    // which gives -π/2.
    double angleTo(Vec2 o) const { return std::atan2(cross(o), dot(o)); }
    double angleToPoint(Vec2 o) const { return (o - *this).angle(); }
    Vec2 directionTo(Vec2 o) const { return (o - *this).normalized(); }
    Vec2 rotated(double a) const {
        double c = std::cos(a), s = std::sin(a);
        return {x * c - y * s, x * s + y * c};
    }
    // A quarter turn counterclockwise on the screen, without sine or cosine: (1, 0) becomes (0,
    // -1), which points up.
    constexpr Vec2 orthogonal() const { return {y, -x}; }

    // The same direction with a length of 1. The zero vector stays zero.
    Vec2 normalized() const {
        double l = length();
        return l > 0 ? *this / l : Vec2();
    }
    // Shortens but never lengthens: (3, 4) has length 5, so a limit of 1 scales it by 0.2 to (0.6,
    // 0.8). The test for l > 0 keeps a zero vector from being divided by its length if `most` is
    // negative.
    Vec2 limitLength(double most = 1) const {
        double l = length();
        return l > most && l > 0 ? *this * (most / l) : *this;
    }
    // Returns `goal` itself once it is in reach, so repeated steps end exactly there and don't
    // overshoot. From (0, 0) to (10, 0), a distance of 4 gives (4, 0) and 12 gives (10, 0). The
    // small threshold also prevents a division by 0 when already there.
    Vec2 moveToward(Vec2 goal, double distance) const {
        Vec2 way = goal - *this;
        double l = way.length();
        return l <= distance || l < 0.00001 ? goal : *this + way * (distance / l);
    }
    // `share` is not clamped: 1.5 goes half the way beyond `to`.
    constexpr Vec2 lerp(Vec2 to, double share) const { return *this + (to - *this) * share; }
    // `onto` may have any length but 0, as its squared length is the divisor. (3, 4) onto (2, 0)
    // gives 6 / 4 = 1.5 times (2, 0), so (3, 0).
    constexpr Vec2 project(Vec2 onto) const { return onto * (dot(onto) / onto.lengthSquared()); }
    // Takes away the part along `normal`, which must have a length of 1 for this to come out
    // right. (3, 4) on a floor with normal (0, -1) has dot -4 and becomes (3, 0).
    constexpr Vec2 slide(Vec2 normal) const { return *this - normal * dot(normal); }
    // Subtracts that part twice, which mirrors the vector: with the same floor (3, 4) becomes (3,
    // -4). Here too `normal` needs a length of 1.
    constexpr Vec2 bounce(Vec2 normal) const { return *this - normal * (2 * dot(normal)); }

    Vec2 floor() const { return {std::floor(x), std::floor(y)}; }
    Vec2 ceil() const { return {std::ceil(x), std::ceil(y)}; }
    Vec2 round() const { return {std::round(x), std::round(y)}; }
    Vec2 abs() const { return {std::fabs(x), std::fabs(y)}; }
    constexpr Vec2 min(Vec2 o) const { return {o.x < x ? o.x : x, o.y < y ? o.y : y}; } // x and y separately
    constexpr Vec2 max(Vec2 o) const { return {o.x > x ? o.x : x, o.y > y ? o.y : y}; }
    bool isFinite() const { return std::isfinite(x) && std::isfinite(y); }

    static const Vec2 ZERO, ONE, UP, DOWN, LEFT, RIGHT;
};
// Defined outside the struct, since a constexpr object needs a complete type and Vec2 is
// incomplete inside its own body.
inline constexpr Vec2 Vec2::ZERO{0, 0}, Vec2::ONE{1, 1}, Vec2::UP{0, -1}, Vec2::DOWN{0, 1}, Vec2::LEFT{-1, 0},
    Vec2::RIGHT{1, 0};
constexpr Vec2 operator*(double k, Vec2 v) { return v * k; }
constexpr bool nearly(Vec2 a, Vec2 b) { return nearly(a.x, b.x) && nearly(a.y, b.y); }

// A vector of whole numbers: a cell of a grid, or a size in pixels.
struct Vec2i {
    int x = 0, y = 0;

    constexpr Vec2i() = default;
    constexpr Vec2i(int x, int y) : x(x), y(y) {}
    constexpr explicit Vec2i(Vec2 v) : x(cut(v.x)), y(cut(v.y)) {} // toward zero

    constexpr Vec2i operator-() const { return {-x, -y}; }
    constexpr Vec2i operator+(Vec2i o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2i operator-(Vec2i o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2i operator*(Vec2i o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2i operator*(int k) const { return {x * k, y * k}; }
    // Rounds toward zero, so with k = 2 both -1 and 1 give 0. `k` may not be 0.
    constexpr Vec2i operator/(int k) const { return {x / k, y / k}; }
    constexpr Vec2i& operator+=(Vec2i o) { return *this = *this + o; }
    constexpr Vec2i& operator-=(Vec2i o) { return *this = *this - o; }
    constexpr bool operator==(const Vec2i&) const = default;
    // Compares x first and y only if x is equal: (1, 9) comes before (2, 0). This suits sorted
    // containers, not questions of position.
    constexpr auto operator<=>(const Vec2i&) const = default;

    // In double, as the square of 50,000 would already overflow an int.
    double length() const { return std::sqrt(double(x) * x + double(y) * y); }
    constexpr Vec2i min(Vec2i o) const { return {o.x < x ? o.x : x, o.y < y ? o.y : y}; }
    constexpr Vec2i max(Vec2i o) const { return {o.x > x ? o.x : x, o.y > y ? o.y : y}; }

    static const Vec2i ZERO, ONE, UP, DOWN, LEFT, RIGHT;
};
inline constexpr Vec2i Vec2i::ZERO{0, 0}, Vec2i::ONE{1, 1}, Vec2i::UP{0, -1}, Vec2i::DOWN{0, 1},
    Vec2i::LEFT{-1, 0}, Vec2i::RIGHT{1, 0};

constexpr Vec2::Vec2(const Vec2i& cell) : x(float(cell.x)), y(float(cell.y)) {}
