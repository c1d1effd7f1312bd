/*
 * Checks that values survive the way into bytes or text and back, that lists of numbers stay small
 * as bytes, and that broken input ends in an empty result instead of a crash or a huge allocation.
 * One sample value with many kinds in it serves both the round trip and, damaged at random, the
 * memory test. That test counts allocations through hooks of the sanitizer's allocator, so it
 * needs a build with a sanitizer.
 */
#include "engine/core/ByteForm.h"
#include "engine/core/TextForm.h"
#include <doctest/doctest.h>
#include <sanitizer/allocator_interface.h>

namespace {

// Mixes kinds among the keys as well as the values and takes edge cases such as -0.0, INT64_MAX
// and infinity. NAN is absent, as it does not equal itself and would spoil the comparison.
Value everyKind() {
    return Dict{{"none", Value()},
                {"flags", List{true, false}},
                {"wholes", List{0, 200, -1, INT64_MAX}},
                {"reals", List{0.5, 0.1, -0.0, 1e300, INFINITY}},
                {3, Vec2(0.1, -2)},
                {Vec2i(-5, 70000), Colour(0.1, 2, -1, 0)},
                {2.5, Bytes{1, 2, 255}},
                {true, List{1, 2.0, "é\n\"", List(), Dict{{List{1}, List{Vec2i(1, 2)}}}}}};
}

// Compares kinds as well, as the values 3 and 3.0 are equal.
bool sameKinds(const Value& a, const Value& b) { return a == b && toText(a) == toText(b); }

} // namespace

TEST_CASE("every kind of value can be read back from bytes and from text") {
    CHECK(sameKinds(fromBytes(toBytes(everyKind())), everyKind()));
    auto read = fromText(toText(everyKind()));
    REQUIRE(read);
    CHECK(sameKinds(*read, everyKind()));
}

TEST_CASE("lists of numbers are packed into few bytes") {
    // Eight bytes are overhead in each list here. Three vectors take 8 bytes each, so 24 + 8 = 32;
    // the number 7 fits into one byte, while 700 needs two. A short text has only two bytes on top
    // of its letters.
    CHECK(toBytes(List{Vec2(1, 2), Vec2(3, 4), Vec2(5, 6)}).size() == 32);
    CHECK(toBytes(List(std::vector<int>(10'000, 7))).size() == 10'008);
    CHECK(toBytes(List(std::vector<int>(10'000, 700))).size() == 20'008);
    CHECK(toBytes("walk").size() == 6);
}

TEST_CASE("reading values from bytes always ends, whatever the bytes contain") {
    // Two good values and then a broken tail. The reader must report bytes as taken even when it
    // fails, or this loop would never end, and the whole tail must count as one broken value.
    Bytes row = toBytes(1);
    writeValue(row, List{"a"});
    row.insert(row.end(), {200, 1, 2, 3});
    std::span<const uint8_t> rest = row;
    std::vector<Value> values;
    while (!rest.empty()) {
        size_t taken = 0;
        values.push_back(readValue(rest, taken).value_or("broken"));
        rest = rest.subspan(taken);
    }
    CHECK(List(values) == List{1, List{"a"}, "broken"});
    CHECK(fromBytes({}).isNone());

    Bytes deep(1'000'000, 13); // a list of 13 elements, whose first is such a list again, and so on
    CHECK(fromBytes(deep).isNone());
    // A list that contains itself has no end either, so writing has to stop at some depth.
    List self;
    self.push(self);
    CHECK(toBytes(self).size() < 1000);
    // Takes the list out of itself, so that it does not keep itself alive.
    self.clear();
}

namespace {
// Only grows while counting is on. Freed memory is not subtracted, so this is the sum of all
// requests, not the peak.
size_t allocated = 0;
// Separate for each thread, so that allocations of other threads are left out.
thread_local bool counting = false;
} // namespace

// Damaged input must not crash the reader. It may only take memory in proportion to its size.
TEST_CASE("reading damaged values takes little memory and does no harm") {
    __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t size) {
            if (counting) allocated += size;
        },
        [](const volatile void*) {});
    const Bytes bytes = toBytes(everyKind());
    const std::string text = toText(everyKind());
    // A fixed start gives the same inputs in each run, so a failure can be repeated.
    uint64_t state = 42;
    auto draw = [&](size_t below) {
        // The upper bits are used, as the low bits of such a generator repeat after a short
        // period. "below" must not be 0.
        state = state * 6364136223846793005u + 1442695040888963407u;
        return size_t(state >> 33) % below;
    };
    // Works on a copy. One input in four is first resized to under 200 elements, up to three
    // elements are overwritten, one in eight is replaced by noise throughout, and half are cut at
    // a random place.
    auto damaged = [&](auto input) {
        if (draw(4) == 0) input.resize(draw(200));
        for (size_t flips = draw(4); flips > 0 && !input.empty(); --flips)
            input[draw(input.size())] = typename decltype(input)::value_type(draw(256));
        if (draw(8) == 0)
            for (auto& c : input) c = typename decltype(input)::value_type(draw(256));
        if (draw(2) == 0) input.resize(draw(input.size() + 1));
        return input;
    };
    size_t worst = 0, read = 0;
    for (int i = 0; i < 100'000; ++i) {
        Bytes cutBytes = damaged(bytes);
        std::string cutText = damaged(text);
        allocated = 0, counting = true;
        size_t taken = 0;
        bool found = readValue(cutBytes, taken).has_value();
        counting = false;
        // The 16 avoids a division by zero for empty input and leaves room for small fixed costs:
        // with the limit of 200, an empty input may take just under 3200 bytes.
        worst = std::max(worst, allocated / (cutBytes.size() + 16));
        allocated = 0, counting = true;
        found |= fromText(cutText).has_value();
        counting = false;
        worst = std::max(worst, allocated / (cutText.size() + 16));
        read += found;
    }
    CHECK(worst < 200);
    CHECK(read > 100); // some damage only changes a letter, so these inputs are still read
}
