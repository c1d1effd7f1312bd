// What remote calls accept of their arguments. The class record states it, and Net checks it before the
// operation runs, so that an operation can trust what another machine says:
//
//   c.remote("shootSingle", &Tesla::shootSingle, FromOwner).accepts(within(1000))
//    .remote("setStage", &Shield::setStage, FromHost).accepts(between(0, 5));
//
// A call that is refused changes nothing and leaves one line in the log.
#pragma once
#include "engine/core/ClassInfo.h"

namespace limits {
bool isUsual(const Limit&, const Object&, const Value&);
bool isAnything(const Limit&, const Object&, const Value&);
bool isBetween(const Limit&, const Object&, const Value&);
bool isShort(const Limit&, const Object&, const Value&);
bool isNear(const Limit&, const Object&, const Value&);
} // namespace limits

// For each argument without a limit of its own: places inside any map, texts and lists of a usual length.
constexpr Limit usualLimit{"something of a usual size", limits::isUsual};
// For data whose reader checks it, however large it is.
constexpr Limit unlimited{"anything", limits::isAnything};

// A number, or both sides of a place or cell.
constexpr Limit between(double least, double most) {
    return {"a number in its range", limits::isBetween, least, most};
}
// Bytes of a text, or entries of a list or dictionary.
constexpr Limit longest(size_t most) { return {"something shorter", limits::isShort, 0, double(most)}; }
// A place, from the node that is called.
constexpr Limit within(double pixels) { return {"a place near by", limits::isNear, 0, pixels}; }
