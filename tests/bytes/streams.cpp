/*
 * Checks the two packet streams, first by whole bytes and then by single bits. The tests write
 * fields, compare the raw bytes with values worked out by hand, and read the fields back in the
 * same order from a stream made of those bytes. Position is an offset in bytes and, for packed
 * bits, a bit offset within the byte. A read that needs more than is left moves past the end, and
 * ok() is false from then on. The last test runs the same reads over damaged packets.
 */
#include "engine/math/Random.h"
#include "systems/network/BitPackedByteStream.h"
#include <algorithm>
#include <cmath>
#include <doctest/doctest.h>
#include <functional>

TEST_CASE("every field of a packet reads back as it was written") {
    PackedByteStream out;
    out.encodeBool(true);
    out.encodeVector({1.5, -2});
    out.encodeHalf(1);
    // The bool takes 1 byte, the vector 8 as two floats, and the half 2.
    CHECK(out.size() == 11);
    out.encodeS8(-1);
    // Values that don't fit keep their low bits: -1 becomes 255, and 300 becomes 300 - 256 = 44.
    // Wider numbers are stored low byte first.
    out.encodeU8(-1);
    out.encodeU8(300);
    out.encodeU16(0x1234);
    CHECK(Bytes(out.data.begin() + 11, out.data.end()) == Bytes{255, 255, 44, 0x34, 0x12});
    out.encodeS16(-300);
    out.encodeU32(4294967295);
    out.encodeS32(-70000);
    out.encodeU64(-1);
    out.encodeS64(INT64_MIN);
    out.encodeFloat(0.1);
    out.encodeDouble(0.1);
    out.encodeHalfVector({-65504, 0.1});
    out.encodeVar(List{"a", 1});

    auto in = PackedByteStream::fromBytes(out.data);
    CHECK(in.decodeBool());
    CHECK(in.decodeVector() == Vec2(1.5, -2));
    CHECK(in.decodeHalf() == 1);
    CHECK(in.decodeS8() == -1);
    CHECK(in.decodeU8() == 255);
    CHECK(in.decodeU8() == 44);
    CHECK(in.decodeU16() == 0x1234);
    CHECK(in.decodeS16() == -300);
    CHECK(in.decodeU32() == 4294967295);
    CHECK(in.decodeS32() == -70000);
    CHECK(in.decodeU64() == -1);
    CHECK(in.decodeS64() == INT64_MIN);
    CHECK(in.decodeFloat() == 0.1f);
    CHECK(in.decodeDouble() == 0.1);
    CHECK(in.decodeHalfVector().distanceTo({-65504, 0.1}) < 0.0001);
    CHECK(in.hasEncodedVar());
    CHECK(in.decodeVar() == List{"a", 1});
    CHECK(in.ok());
    CHECK_FALSE(in.isNotFinished());
    CHECK_FALSE(in.hasEncodedVar());
}

TEST_CASE("a packet's reserved header keeps its length, and records follow it") {
    PackedByteStream out;
    // The fields written next fill the reserved bytes from the front, 4 of the 10, while
    // appendArray() goes behind all 10 and takes the offset along.
    out.resize(10);
    out.encodeU16(1);
    out.encodeU16(2);
    CHECK(out.size() == 10);
    out.appendArray(Bytes{7, 8, 9});
    CHECK(out.size() == 13);
    CHECK(out.offset == 13);

    auto in = PackedByteStream::fromBytes(out.data);
    CHECK(in.slice(10).decodeU16() == 1);
    auto record = in.duplicate();
    record.offset = 10;
    CHECK(record.remaining() == Bytes{7, 8, 9});
    CHECK(record.ok());
}

TEST_CASE("reading past the end of a packet gives 0, and marks the packet as broken") {
    auto in = PackedByteStream::fromBytes({1, 2, 3});
    CHECK(in.decodeU8() == 1);
    CHECK(in.ok());
    // Only 2 bytes are left, so the slice gets those, but the offset still moves by the full 4,
    // from 1 to 5, and that marks the packet as broken.
    auto rest = in.slice(4);
    CHECK(rest.data == Bytes{2, 3});
    CHECK(in.offset == 5);
    CHECK_FALSE(in.isNotFinished());
    CHECK_FALSE(in.ok());
    CHECK(rest.decodeU32() == 0);
    CHECK(rest.offset == 4);
    CHECK_FALSE(rest.ok());

    // A false length from a peer must not move the stream back to its start.
    in.slice(size_t(-5));
    // The offset is 5 before these calls, and a plain 5 + size_t(-5) would wrap round to 0.
    in.slice(size_t(-5));
    CHECK_FALSE(in.isNotFinished());
    // decodeVar() must move on even when it fails, or the loop below wouldn't end.
    auto broken = PackedByteStream::fromBytes({200, 1, 2});
    while (broken.isNotFinished()) CHECK(broken.decodeVar().isNone());
    CHECK_FALSE(broken.ok());
}

TEST_CASE("packed bits run on across bytes, and byte fields begin with the next whole byte") {
    BitPackedByteStream out;
    // Bits fill a byte from its high end: 101 and then 11 give 10111000, which is 0xb8.
    out.packBits(5, 3);
    out.packBits(3, 2);
    CHECK(out.data == Bytes{0xb8});
    CHECK(out.bitOffset == 5);
    BitPackedByteStream longer = out;
    // The first 3 of the 12 bits fill up 0xb8 to 0xbd, the next 8 make 0x5e, and the last one
    // begins a third byte: offset 2, bit offset 1.
    longer.packBits(0xabc, 12);
    CHECK(longer.data == Bytes{0xbd, 0x5e, 0});
    CHECK(longer.offset == 2);
    CHECK(longer.bitOffset == 1);

    out.encodeU8(7);
    out.packBits(511, 4);
    out.packBit(true);
    CHECK(out.data == Bytes{0xb8, 7, 0xf8});
    auto in = BitPackedByteStream::fromBytes(out.data);
    CHECK(in.unpackBits(3) == 5);
    CHECK(in.unpackBits(2) == 3);
    CHECK(in.decodeU8() == 7);
    CHECK(in.unpackBits(4) == 15);
    CHECK(in.unpackBit());
    CHECK(in.ok());

    auto cut = BitPackedByteStream::fromBytes({0xab});
    // The 8 bits that exist are returned without being shifted for the 4 missing ones: 0xab, not
    // 0xab0.
    CHECK(cut.unpackBits(12) == 0xab);
    CHECK(cut.offset == 1);
    CHECK(cut.bitOffset == 4);
    CHECK_FALSE(cut.ok());

    // writing changes only the bits of its field
    BitPackedByteStream over = BitPackedByteStream::fromBytes({0xff, 0xff});
    over.packBits(1, 1);
    over.packBits(0, 10);
    CHECK(over.data == Bytes{0x80, 0x1f});
}

TEST_CASE("real numbers that are packed into a few bits are clamped and rounded") {
    struct Case {
        int64_t stored;
        double read;
        std::function<void(BitPackedByteStream&)> pack;
        std::function<double(BitPackedByteStream&)> unpack;
        int bits;
    };
    using S = BitPackedByteStream;
    // 100 is added before scaling: (12.3456 + 100) * 1000 rounds to 112346. Results that don't fit
    // into 26 bits are clamped, and NAN is stored like 0.
    auto unsignedCase = [](double value, int64_t stored, double read) {
        return Case{stored, read, [=](S& s) { s.packUnsignedFloat(value, 26, 1000, 100); },
                    [](S& s) { return s.unpackUnsignedFloat(26, 1000, 100); }, 26};
    };
    // Negative numbers are stored in two's complement: -1 * 10000 in 23 bits is 8388608 - 10000 =
    // 8378608. A half rounds away from zero: -2.5 becomes -3, or 253 in 8 bits.
    auto signedCase = [](double value, int bits, double factor, int64_t stored, double read) {
        return Case{stored, read, [=](S& s) { s.packSignedFloat(value, bits, factor); },
                    [=](S& s) { return s.unpackSignedFloat(bits, factor); }, bits};
    };
    // The scale is 256, so 1 would need 256 and is clamped to 255, while 0.5 is exact.
    auto normalized = [](double value, int64_t stored, double read) {
        return Case{stored, read, [=](S& s) { s.packNormalized(value, 8); },
                    [](S& s) { return s.unpackNormalized(8); }, 8};
    };
    // One step is M_PI / 256. An angle of 4 is clamped to the highest step, not turned round the
    // circle.
    auto rotation = [](double value, int64_t stored, double read) {
        return Case{stored, read, [=](S& s) { s.packRotation(value, 9); },
                    [](S& s) { return s.unpackRotation(9); }, 9};
    };
    for (auto& c : {
             unsignedCase(12.3456, 112346, 12.346),
             unsignedCase(-150, 0, -100),
             unsignedCase(1e9, (1 << 26) - 1, 67008.863),
             unsignedCase(NAN, 100000, 0),
             signedCase(-1, 23, 10000, 8378608, -1),
             signedCase(-0.0025, 8, 1000, 253, -0.003),
             normalized(1, 255, 255 / 256.0),
             normalized(0.5, 128, 0.5),
             rotation(-M_PI, 256, -M_PI),
             rotation(M_PI, 255, 255 * M_PI / 256),
             rotation(4, 255, 255 * M_PI / 256),
         }) {
        BitPackedByteStream stream;
        c.pack(stream);
        auto raw = BitPackedByteStream::fromBytes(stream.data), in = raw;
        CHECK(raw.unpackBits(c.bits) == c.stored);
        CHECK(c.unpack(in) == doctest::Approx(c.read));
    }
}

TEST_CASE("reading a damaged packet always ends, and gives no more than the packet contains") {
    BitPackedByteStream whole;
    for (int i = 0; i < 8; ++i) {
        whole.encodeVar(List{"player1", i, Dict{{"x", 1.5}}});
        whole.packBits(i, 5);
        whole.encodeVector({1, 2});
    }
    // The fixed seed gives the same packets in each run, so a failure can be repeated.
    Random dice(5);
    auto anyByte = [&] { return uint8_t(dice.whole()); };
    for (int round = 0; round < 100'000; ++round) {
        Bytes bytes = whole.data;
        bytes.resize(size_t(dice.whole(0, int(bytes.size()))));
        for (int flips = dice.whole(0, 4); flips > 0 && !bytes.empty(); --flips)
            bytes[size_t(dice.whole(0, int(bytes.size()) - 1))] = anyByte();
        if (round % 8 == 0) std::ranges::generate(bytes, anyByte);
        auto in = BitPackedByteStream::fromBytes(bytes);
        size_t reads = 0;
        for (; in.isNotFinished(); ++reads) {
            switch (dice.whole(0, 4)) {
            case 0: in.decodeVar(); break;
            case 1: in.unpackBits(13); break;
            case 2: in.decodeHalfVector(); break;
            case 3: REQUIRE(in.slice(size_t(in.decodeU64())).size() <= bytes.size()); break;
            default: in.decodeU8();
            }
            // There may not be more reads than bytes, so a read that stands still fails here
            // instead of hanging the test.
            REQUIRE(reads <= bytes.size());
        }
    }
}
