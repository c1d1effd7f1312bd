// Values as texts that read back equal: 3, 3.0, "a", (3, 4), ["a", "b"], {"key": true, (1, 2): null}.
#pragma once
#include "engine/core/Value.h"
#include <optional>

std::string toText(const Value& value);
std::string toPlain(const Value& value); // for people: a text comes without quotes

// None if the text is "null" or no such literal: "iron" then stays the text it is.
std::optional<Value> fromText(std::string_view text);

// A value may hold others this many levels deep, and all of them together may be this many. Writers leave
// out what lies deeper, so a list that holds itself comes to an end; readers refuse the whole.
constexpr int DEEPEST_VALUE = 100;
constexpr size_t MOST_VALUES = 4'000'000;
inline bool isTooDeep(const Value& value, int depth) {
    return depth >= DEEPEST_VALUE && (value.isList() || value.isDict());
}

// The reader behind it. JSON is the same grammar with fewer kinds: every number is a real, every key a text.
enum class Grammar : uint8_t { Values, Json };
struct TextFault {
    int code = 0; // 0: none
    int line = 0;
    std::string message;
};
Value readLiteral(std::string_view text, Grammar grammar, TextFault& fault);
