// Limits for the arguments of remote calls. The class record states them, and Net checks them before the
// operation runs, so that the operation can trust values from another machine:
//
//   c.remote("throwJavelin", &SwordWeapon::throwJavelin, FromOwner).accepts(within(1000))
//    .remote("retract", &SwordWeapon::retract, FromOwner).accepts(between(0, 1000));
//
// A call that is refused changes nothing. The log names it, unless there are many in one second.
#pragma once
#include "engine/core/ClassInfo.h"

namespace limits {
bool isUsual(const Limit&, const Object&, const Value&);
bool isAnything(const Limit&, const Object&, const Value&);
bool isBetween(const Limit&, const Object&, const Value&);
bool isShort(const Limit&, const Object&, const Value&);
bool isNear(const Limit&, const Object&, const Value&);
} // namespace limits

// Holds for each argument without a limit of its own: places inside any map, texts and lists of usual length.
constexpr Limit usualLimit{"something of a usual size", limits::isUsual};
// No limit at all: only for data that its reader checks itself.
constexpr Limit unlimited{"anything", limits::isAnything};

// A range for a number, or for both x and y of a place or cell.
constexpr Limit between(double least, double most) {
    return {"a number in its range", limits::isBetween, least, most};
}
// The most bytes of a text, or entries of a list or dictionary.
constexpr Limit longest(size_t most) { return {"something shorter", limits::isShort, 0, double(most)}; }
// A place at most this many pixels from the called node.
constexpr Limit within(double pixels) { return {"a place near by", limits::isNear, 0, pixels}; }
