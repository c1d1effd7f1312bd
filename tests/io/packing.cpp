/*
 * Checks that packing and Base64 give back what was put in and refuse wrong input, and that
 * digests and ids have the right form.
 */
#include "engine/io/Packing.h"
#include <doctest/doctest.h>
#include <set>

TEST_CASE("packed bytes unpack only with their true size") {
    Bytes plain(100'000, 7);
    Bytes packed = pack(plain);
    int64_t size = int64_t(plain.size());
    CHECK(packed.size() < 100);
    CHECK(unpack(packed, size) == plain);
    for (int64_t wrong : {int64_t(0), size - 1, size + 1, int64_t(-1), INT64_MAX})
        CHECK_FALSE(unpack(packed, wrong));
    // The size is true here, but above the limit of 1000 bytes.
    CHECK_FALSE(unpack(packed, size, 1000));
    packed.resize(packed.size() / 2);
    CHECK_FALSE(unpack(packed, size));
    // No bytes at all aren't a packed form, whereas packing nothing gives bytes that unpack to
    // nothing.
    CHECK_FALSE(unpack({}, 0));
    CHECK(unpack(pack({}), 0) == Bytes());
}

TEST_CASE("bytes become Base64 text and come back, and invalid text is refused") {
    Bytes bytes(10'000'000); // so long that `toBase64` converts them in several pieces
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = uint8_t(i * 7);
    CHECK(toBase64(std::span(bytes).first(4)) == "AAcOFQ==");
    // The sizes 0 to 3 cover each way of padding; the long one leaves a remainder of 1 after
    // groups of three.
    for (size_t size : {0, 1, 2, 3, 10'000'000}) {
        auto part = std::span(bytes).first(size);
        CHECK(fromBase64(toBase64(part)) == Bytes(part.begin(), part.end()));
    }
    for (auto wrong : {"AAc", "AA=A", "AA*A", "A===", "===="}) {
        CAPTURE(wrong);
        CHECK_FALSE(fromBase64(wrong));
    }
}

TEST_CASE("an MD5 digest is right, and new ids are unique") {
    CHECK(md5Hex("abc") == "900150983cd24fb0d6963f7d28e17f72");
    std::set<std::string> ids;
    for (int i = 0; i < 100; ++i) {
        std::string id = makeUuid();
        REQUIRE(id.size() == 36);
        // The 4 marks a random UUID, and the digit at 19 holds its variant.
        CHECK(id[14] == '4');
        CHECK(std::string_view("89ab").find(id[19]) != std::string_view::npos);
        ids.insert(id);
    }
    CHECK(ids.size() == 100);
}
