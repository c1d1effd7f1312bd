/*
 * Checks the text helpers on small inputs with known results: filling patterns, cutting and
 * joining, reading and writing numbers, changing the style of names, and turning bytes into
 * characters. Many inputs are edge cases, such as empty texts, unclosed marks, numbers too large
 * for their type and broken bytes. The tests share no state.
 */
#include "engine/core/Text.h"
#include <doctest/doctest.h>

TEST_CASE("patterns take any value at any place") {
    struct Case {
        std::string made, wanted;
    };
    // The pattern decides how a value is shown: 45.9 under %02d is cut to 45. Placeholders that
    // are unknown or have no value left stay as they stand. Widths count characters, not bytes, so
    // "é" under %4s gets three blanks. Text that was filled in isn't searched for names again.
    for (auto& [made, wanted] : std::vector<Case>{
             {formatted("%02d:%02d", 3, 45.9), "03:45"},
             {formatted("%dx%d", 1920, 1080), "1920x1080"},
             {formatted("%.2f%% %5.1f", -0.005, 2), "-0.01%   2.0"},
             {formatted("%05d|%-4d|%+d|%4s|%-4s|", -42, 7, 7, "é", "ab"), "-0042|7   |+7|   é|ab  |"},
             {formatted("%s: %s sec - %s calls", "build", 0.0, 2), "build: 0.0 sec - 2 calls"},
             {formatted("%x %X %c %s", 255, 255, 'A', Vec2i(3, 4)), "ff FF A (3, 4)"},
             {formatted("%d and %d, 100%", 1), "1 and %d, 100%"},
             {formatted("%q %", 1), "%q %"},
             {formatted("%d", INT64_MIN), "-9223372036854775808"},
             {formatted("%.0f", 1e308).substr(0, 3), "100"},
             {filled("{time} of {all}, {x", {{"time", "{all}"}, {"all", 5}}), "{all} of 5, {x"},
         })
        CHECK(made == wanted);
}

TEST_CASE("texts are cut, joined and replaced") {
    using Pieces = std::vector<std::string>;
    CHECK(split("a,,b,", ",") == Pieces{"a", "", "b", ""});
    CHECK(split("a,,b,", ",", false) == Pieces{"a", "b"});
    CHECK(split("", ",") == Pieces{""});
    CHECK(joined({"a", "", "b"}, ", ") == "a, , b");
    // The search goes on behind each hit: the first two letters become "b", and the third is left
    // alone.
    CHECK(replaced("aaa", "aa", "b") == "ba");
    CHECK(trimmed(" \t a b\n") == "a b");
    auto shout = [](std::string_view inside) { return upperCase(inside) + "!"; };
    CHECK(replacedBetween("5 [iron], [water] [", "[", "]", shout) == "5 IRON!, WATER! [");
    // The longest match pairs the first opening mark with the last closing one, so the inner
    // braces stay in the text.
    CHECK(replacedBetween("a {b {c} d} e", "{", "}", shout, Match::Longest) == "a B {C} D! e");
}

TEST_CASE("numbers are found in texts") {
    CHECK(digitsOf("v4") == 4);
    CHECK(digitsOf("3.1d") == 31);
    CHECK(digitsOf("tarrow") == 0);
    CHECK(digitsOf(std::string(30, '9')) == INT64_MAX);
    CHECK(wholeOf("-12") == -12);
    for (auto no : {"", "1.5", "12a", " 1", "+-1", "99999999999999999999"}) CHECK_FALSE(wholeOf(no));
    CHECK(decimal(0.1) == "0.1");
    CHECK(decimal(100000) == "100000");
    CHECK(decimal(-1e300) == "-1e+300");
}

TEST_CASE("names change between words, camel case and snake case") {
    CHECK(capitalised("player2") == "Player 2");
    CHECK(capitalised("iron_ore") == "Iron Ore");
    CHECK(upperCamel("tarrow1") == "Tarrow1");
    CHECK(upperCamel("step_dust") == "StepDust");
    CHECK(upperCamel("bigTick") == "BigTick");
    CHECK(snakeCase("StepDust2") == "step_dust2");
    // A run of capitals is one word, up to the capital that begins the next word.
    CHECK(snakeCase("HTTPAnswer") == "http_answer");
}

TEST_CASE("texts hold characters of any alphabet, and invalid bytes are replaced") {
    std::string name = "Zoë 木\xF0\x9F\x98\x80";
    CHECK(lengthOf(name) == 6);
    CHECK(firstOf(name, 5) == "Zoë 木");
    CHECK(textOf(characters(name)) == name);
    for (auto broken : {"\xff", "\xc0", "\xed", "\xf8"}) CHECK(characters(broken) == U"\xfffd");
    // Each of the three bytes is replaced on its own.
    CHECK(characters("\xed\xa0\x80").size() == 3); // half of a surrogate pair
    CHECK(characters("\xe6\x9c") == U"\xfffd\xfffd");
    // The loop also visits the zero that ends the literal, hence the second condition.
    for (char32_t letter : U"aZëж木ب") CHECK((isLetter(letter) || !letter));
    for (char32_t other : U"1 _!€") CHECK_FALSE(isLetter(other));
}
