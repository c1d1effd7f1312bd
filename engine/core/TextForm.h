// Values as texts that read back equal: 3, 3.0, "a", (3, 4), ["a", "b"], {"key": true, (1, 2): null}.
#pragma once
#include "engine/core/Value.h"
#include <optional>

std::string toText(const Value& value);
std::string toPlain(const Value& value); // text for people to read, without quotes

// Reads what toText wrote. Returns none for "null" and for invalid text, such as the plain word "iron".
std::optional<Value> fromText(std::string_view text);

// Most levels of lists within lists, and most values in all. Writers leave out deeper levels, so that a list
// which contains itself can't loop for ever; readers refuse the whole value.
constexpr int DEEPEST_VALUE = 100;
constexpr size_t MOST_VALUES = 4'000'000;
inline bool isTooDeep(const Value& value, int depth) {
    return depth >= DEEPEST_VALUE && (value.isList() || value.isDict());
}

// What `readLiteral` reads: the texts that `toText` writes, or JSON, in which every number is a real and
// every key a text.
enum class Grammar : uint8_t { Values, Json };
struct TextFault {
    int code = 0; // 0: no fault
    int line = 0;
    std::string message;
};
Value readLiteral(std::string_view text, Grammar grammar, TextFault& fault);
