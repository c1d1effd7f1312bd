/*
 * Judges one argument of an arrived call, after Net has checked its type, through plain functions
 * that a Limit points to. Net stops at the first argument whose function returns false, and
 * refuses the call. A stated limit brings its bounds in `least` and `most`, while the usual one
 * has the constants below.
 */
#include "engine/net/Limits.h"
#include "engine/scene/Node2D.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr double FARTHEST_PLACE = 1e5; // pixels; larger than any map
constexpr double LARGEST_NUMBER = 1e12;
constexpr size_t LONGEST_TEXT_BYTES = 1000;       // longer than any translated sentence
constexpr size_t MOST_ENTRIES_OF_A_LIST = 20'000; // about as many as the largest mine has cells

bool isPlace(const Value& value) {
    return value.kind() == Value::Kind::Vec2 || value.kind() == Value::Kind::Vec2i;
}
} // namespace

bool limits::isUsual(const Limit& limit, const Object& target, const Value& value) {
    if (value.isNumber()) return std::abs(value.real()) <= LARGEST_NUMBER;
    if (value.isText()) return value.text().size() <= LONGEST_TEXT_BYTES;
    if (isPlace(value)) return std::max(std::abs(value.vec2().x), std::abs(value.vec2().y)) <= FARTHEST_PLACE;
    if (!value.isList()) return true; // dictionaries and bytes are checked by their readers
    // The count is checked first, so an overlong list is never walked. Entries go through the same
    // check, so lists within lists are measured at each depth.
    return value.list().size() <= MOST_ENTRIES_OF_A_LIST &&
           std::ranges::all_of(value.list(), [&](auto& entry) { return isUsual(limit, target, entry); });
}
bool limits::isAnything(const Limit&, const Object&, const Value&) { return true; }
bool limits::isBetween(const Limit& limit, const Object&, const Value& value) {
    auto fits = [&](double number) { return number >= limit.least && number <= limit.most; };
    // Both ends belong to the range: between(0, 1000) lets 0 and 1000 pass. A place needs both
    // coordinates inside.
    return isPlace(value) ? fits(value.vec2().x) && fits(value.vec2().y) : fits(value.real());
}
bool limits::isShort(const Limit& limit, const Object&, const Value& value) {
    size_t length = value.isText()    ? value.text().size()
                    : value.isList()  ? value.list().size()
                    : value.isDict()  ? value.dict().size()
                    : value.isBytes() ? value.bytes().size()
                                      : 0;
    return double(length) <= limit.most;
}
bool limits::isNear(const Limit& limit, const Object& target, const Value& value) {
    auto node = dynamic_cast<const Node2D*>(&target);
    // A target that isn't a Node2D has no place to measure from, so the value is refused.
    return node && node->globalPosition().distanceTo(value.vec2()) <= limit.most;
}
