/*
 * Checks how values are shared, copied, looked up, converted, calculated and sorted. Lists are
 * shared by plain assignment, while dictionaries find their keys by value. Conversions and
 * calculations give a defined result even where plain C++ has none, such as in a division by zero.
 */
#include "engine/core/Value.h"
#include <algorithm>
#include <doctest/doctest.h>

TEST_CASE("lists and dictionaries are shared until copied") {
    List drops{1, 2, List{3}};
    // `holder` is the same list as `drops`, so 4 shows up in both. `shallow` has its own outer
    // list but shares the inner one, so it gets only the 5. `apart` shares neither and gets
    // nothing.
    Value holder = drops, apart = holder.deepCopy(), shallow = drops.copy();
    holder.list().push(4);
    drops[2].list().push(5);
    CHECK(drops == List{1, 2, List{3, 5}, 4});
    CHECK(shallow == List{1, 2, List{3, 5}});
    CHECK(apart == List{1, 2, List{3}});
}

TEST_CASE("a dictionary finds keys by value and keeps their order") {
    Dict dict{{3, "three"}, {"3", "text"}, {Vec2i(3, 4), "cell"}, {true, "flag"}, {List{1, "a"}, "list"}};
    CHECK(dict.get(3.0).text() == "three");
    CHECK(dict.get(Vec2(3, 4)).text() == "cell");
    CHECK(dict.get(List{1.0, "a"}).text() == "list");
    // Whole and fractional numbers are the same key, but a number never finds a truth value.
    CHECK(dict.get(1).isNone());
    CHECK(dict.get("missing", 7) == 7);
    // 3.0 finds the entry of 3, so this overwrites it in its place and the size stays 5.
    dict[3.0] = "again";
    CHECK(dict.keys() == List{3, "3", Vec2i(3, 4), true, List{1, "a"}});
    CHECK(dict.size() == 5);
    // The right side is evaluated first and may refer to an entry while the left side adds a new
    // one. The text must survive that.
    dict["new"] = dict["3"];
    CHECK(dict.get("new").text() == "text");
}

// Entries of a dictionary move between hash slots when others are removed. Each must still be found, in the
// order of adding.
TEST_CASE("a large dictionary stays whole while entries come and go") {
    Dict dict;
    std::vector<int> kept;
    // A fixed start makes the same sequence in each run. The highest bit decides whether an entry
    // goes, other bits decide which one.
    uint32_t chance = 1;
    for (int i = 0; i < 3000; ++i) {
        dict[i] = i * 2;
        kept.push_back(i);
        chance = chance * 1664525 + 1013904223;
        if (chance >> 31) {
            size_t at = (chance >> 8) % kept.size();
            CHECK(dict.erase(kept[at]));
            kept.erase(kept.begin() + long(at));
        }
    }
    CHECK(dict.keys() == List(kept));
    CHECK(std::all_of(kept.begin(), kept.end(), [&](int key) { return dict.get(key) == key * 2; }));
    CHECK(dict.copy() == dict);
    CHECK_FALSE(dict.has(3000));
}

TEST_CASE("values convert to the nearest thing and never fail") {
    // Fractions are cut towards zero, numbers out of range stop at the nearest limit, and a text
    // isn't read as a number but gives the default.
    CHECK(Value(-3.6).whole() == -3);
    CHECK(Value(1e300).whole() == INT64_MAX);
    CHECK(Value(NAN).whole() == 0);
    CHECK(Value(300).as<uint8_t>() == 255);
    CHECK(Value("5").whole(-1) == -1);
    CHECK(Value(List{1, 2.5}).vec2() == Vec2(1, 2.5));
    CHECK(Value(List{-1.5, 2.5}).cell() == Vec2i(-1, 2));
    CHECK(Value("#ff0000").colour() == Colour(1, 0, 0));
    CHECK(Value(List{1, 0, 0, 0.5}).colour() == Colour(1, 0, 0, 0.5));
    CHECK(Value(List{1, 2, 3}).as<std::vector<double>>() == std::vector<double>{1, 2, 3});
    for (Value nothing :
         {Value(), Value(false), Value(0), Value(0.0), Value(""), Value(List()), Value(Dict())})
        CHECK_FALSE(bool(nothing));
    CHECK(bool(Value(-1)));
}

TEST_CASE("numbers of different kinds compare and calculate by value") {
    CHECK(Value(3) == 3.0);
    // A double can't hold 2^53 + 1. If the whole number were converted first, both sides would be
    // equal.
    CHECK(Value(int64_t(1) << 53 | 1) != double(int64_t(1) << 53));
    CHECK(Value(3) != "3");
    CHECK(Value(1) != true);
    CHECK(Value(7) / 2 == 3);
    CHECK((Value(7) / 2).isWhole());
    CHECK(Value(7) / 2.0 == 3.5);
    CHECK(Value(7) / 0 == 0);
    // The true result is one more than the largest whole number, so the value stays as it was.
    CHECK(Value(INT64_MIN) / -1 == INT64_MIN);
    CHECK(Value() + 5 == 5);
    CHECK(Value("a") + "b" == "ab");
    CHECK(Value(Vec2(1, 2)) * 2 == Vec2(2, 4));

    // Kinds are sorted in groups. NAN needs a fixed place before the other numbers, as `std::sort`
    // relies on a consistent order.
    std::vector<Value> mixed{"b", 2.5, List{1}, NAN, "a", -1, Value(), 2, Vec2i(1, 2), true};
    std::sort(mixed.begin(), mixed.end());
    CHECK(List(mixed) == List{Value(), true, NAN, -1, 2, 2.5, "a", "b", Vec2i(1, 2), List{1}});
}
