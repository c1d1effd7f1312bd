/*
 * Checks that `toText` and `fromText` are exact opposites for each kind of value, and that
 * `fromText` gives an empty result for anything but one complete literal. `toPlain` differs in
 * that it writes a text without quotes or escapes.
 */
#include "engine/core/TextForm.h"
#include <doctest/doctest.h>

TEST_CASE("each kind of value has its text, and reads back from it unchanged") {
    struct Case {
        Value value;
        std::string text;
    };
    for (auto& [value, text] : std::vector<Case>{
             {true, "true"},
             {3, "3"},
             {3.0, "3.0"},
             {0.1, "0.1"},
             {1e300, "1e+300"},
             {INT64_MIN, "-9223372036854775808"},
             {INFINITY, "inf"},
             {NAN, "nan"},
             {"a \"b\"\\\n\x01é", R"("a \"b\"\\\n\u0001é")"},
             {Vec2i(3, -4), "(3, -4)"},
             {Vec2(0.1, 4), "(0.1, 4.0)"},
             {Colour(1, 0.5, 0, 2), "colour(1.0, 0.5, 0.0, 2.0)"},
             {Bytes{0, 0x1f, 255}, "bytes(001fff)"},
             {List{"a", "b"}, R"(["a", "b"])"},
             {List{Value(), List(), Dict()}, "[null, [], {}]"},
             {Dict{{"a", 1}, {2, Dict{{Vec2i(1, 2), "x"}}}}, R"({"a": 1, 2: {(1, 2): "x"}})"},
         }) {
        CHECK(toText(value) == text);
        auto back = fromText(text);
        REQUIRE(back);
        CHECK(*back == value);
        // Equality isn't enough, as 3 equals 3.0: the kind shows whether the text kept the
        // difference.
        CHECK(back->kind() == value.kind());
    }
    CHECK(toPlain("a \"b\"") == "a \"b\"");
    CHECK(toPlain(2.0) == "2.0");
}

TEST_CASE("text that isn't a literal gives no value") {
    // "null" alone is refused, although it is read as an element of a list.
    for (auto text : {"", " ", "null", "iron", "1 2", "(3, 4", "(1, 2, 3)", "[1, ]", "[1 2]", "{1}", "\"a",
                      "\"\\x\"", "1.2.3", "99999999999999999999", "colour(1)", "bytes(0)", "nullify", "-"}) {
        CAPTURE(text);
        CHECK_FALSE(fromText(text));
    }
    CHECK(fromText(" [1,\n\t.5 ] ") == List{1, 0.5});
    // Very deep nesting has to end in an empty result, not in a crash.
    CHECK_FALSE(fromText(std::string(1'000'000, '[')));
    List self;
    // The list now holds itself, so `toText` has to stop by itself at some depth.
    self.push(self);
    CHECK(toText(self).size() < 1000);
    self.clear(); // a list that contains itself would never be freed
}
