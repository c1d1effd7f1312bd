// Tools for texts, which are UTF-8. Only the letters a to z have an upper and a lower case here.
#pragma once
#include "engine/core/Value.h"
#include <functional>
#include <optional>

// Patterns as printf has them: formatted("%02d:%02d of %s", minutes, seconds, name). Any value fits any
// placeholder. Placeholders without a value stay as they are written.
std::string formattedWith(std::string_view pattern, const List& values);
template <class... Values> std::string formatted(std::string_view pattern, const Values&... values) {
    return formattedWith(pattern, List{Value(values)...});
}
// Named placeholders: filled("{time} left", {{"time", "2:30"}}). Unknown names stay as they are written.
std::string filled(std::string_view pattern, const Dict& places);

std::vector<std::string> split(std::string_view text, std::string_view separator, bool keepEmpty = true);
std::string joined(const std::vector<std::string>& parts, std::string_view separator);
std::string trimmed(std::string_view text);
std::string replaced(std::string_view text, std::string_view what, std::string_view with);
std::string lowerCase(std::string_view text);
std::string upperCase(std::string_view text);

enum class Match : uint8_t { Shortest, Longest }; // Longest: reaches to the last closing mark
// Replaces each piece between two marks, marks included, by the result of `with` for the text inside:
// replacedBetween("5 [iron]", "[", "]", icon).
std::string replacedBetween(std::string_view text, std::string_view open, std::string_view close,
                            const std::function<std::string(std::string_view inside)>& with,
                            Match match = Match::Shortest);

// Skips everything but digits: "v4" gives 4, "tarrow" 0.
int64_t digitsOf(std::string_view text);
std::optional<int64_t> wholeOf(std::string_view text); // none if the text is anything but a whole number
std::string decimal(double number);                    // the shortest text that reads back equal: "0.1", "3"

// Words for a player: "player2" gives "Player 2", "iron_ore" "Iron Ore".
std::string capitalised(std::string_view id);
std::string upperCamel(std::string_view id);  // "step_dust" gives "StepDust", "tarrow1" "Tarrow1"
std::string snakeCase(std::string_view name); // "StepDust" gives "step_dust"

std::string quoted(std::string_view text); // puts it in double quotes and escapes special characters

// Characters are Unicode code points. Each byte of invalid UTF-8 becomes U+FFFD.
std::u32string characters(std::string_view text);
std::string textOf(std::u32string_view characters);
size_t lengthOf(std::string_view text);                  // number of characters
std::string firstOf(std::string_view text, size_t most); // the first `most` characters
bool isLetter(char32_t character);                       // true for letters of any alphabet
