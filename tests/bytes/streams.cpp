#include "engine/math/Random.h"
#include "systems/network/BitPackedByteStream.h"
#include <algorithm>
#include <cmath>
#include <doctest/doctest.h>
#include <functional>

TEST_CASE("every field reads back as it was written") {
    PackedByteStream out;
    out.encode_bool(true);
    out.encode_vector({1.5, -2});
    out.encode_half(1);
    CHECK(out.size() == 11);
    out.encode_s8(-1);
    out.encode_u8(-1);
    out.encode_u8(300);
    out.encode_u16(0x1234);
    CHECK(Bytes(out.data.begin() + 11, out.data.end()) == Bytes{255, 255, 44, 0x34, 0x12});
    out.encode_s16(-300);
    out.encode_u32(4294967295);
    out.encode_s32(-70000);
    out.encode_u64(-1);
    out.encode_s64(INT64_MIN);
    out.encode_float(0.1);
    out.encode_double(0.1);
    out.encode_half_vector({-65504, 0.1});
    out.encode_var(List{"a", 1});

    auto in = PackedByteStream::from_bytes(out.data);
    CHECK(in.decode_bool());
    CHECK(in.decode_vector() == Vec2(1.5, -2));
    CHECK(in.decode_half() == 1);
    CHECK(in.decode_s8() == -1);
    CHECK(in.decode_u8() == 255);
    CHECK(in.decode_u8() == 44);
    CHECK(in.decode_u16() == 0x1234);
    CHECK(in.decode_s16() == -300);
    CHECK(in.decode_u32() == 4294967295);
    CHECK(in.decode_s32() == -70000);
    CHECK(in.decode_u64() == -1);
    CHECK(in.decode_s64() == INT64_MIN);
    CHECK(in.decode_float() == 0.1f);
    CHECK(in.decode_double() == 0.1);
    CHECK(in.decode_half_vector().distanceTo({-65504, 0.1}) < 0.0001);
    CHECK(in.has_encoded_var());
    CHECK(in.decode_var() == List{"a", 1});
    CHECK(in.ok());
    CHECK_FALSE(in.is_not_finished());
    CHECK_FALSE(in.has_encoded_var());
}

TEST_CASE("a reserved head keeps its length, and records follow it") {
    PackedByteStream out;
    out.resize(10);
    out.encode_u16(1);
    out.encode_u16(2);
    CHECK(out.size() == 10);
    out.append_array(Bytes{7, 8, 9});
    CHECK(out.size() == 13);
    CHECK(out.offset == 13);

    auto in = PackedByteStream::from_bytes(out.data);
    CHECK(in.slice(10).decode_u16() == 1);
    auto record = in.duplicate();
    record.offset = 10;
    CHECK(record.remaining() == Bytes{7, 8, 9});
    CHECK(record.ok());
}

TEST_CASE("reading past the end gives 0, moves on and is remembered") {
    auto in = PackedByteStream::from_bytes({1, 2, 3});
    CHECK(in.decode_u8() == 1);
    CHECK(in.ok());
    auto rest = in.slice(4);
    CHECK(rest.data == Bytes{2, 3});
    CHECK(in.offset == 5);
    CHECK_FALSE(in.is_not_finished());
    CHECK_FALSE(in.ok());
    CHECK(rest.decode_u32() == 0);
    CHECK(rest.offset == 4);
    CHECK_FALSE(rest.ok());

    // A false length from a peer must not move the stream back to its start.
    in.slice(size_t(-5));
    in.slice(size_t(-5));
    CHECK_FALSE(in.is_not_finished());
    auto broken = PackedByteStream::from_bytes({200, 1, 2});
    while (broken.is_not_finished()) CHECK(broken.decode_var().isNone());
    CHECK_FALSE(broken.ok());
}

TEST_CASE("bits run on across bytes, and byte fields begin at a whole one") {
    BitPackedByteStream out;
    out.pack_bits(5, 3);
    out.pack_bits(3, 2);
    CHECK(out.data == Bytes{0xb8});
    CHECK(out.bit_offset == 5);
    BitPackedByteStream longer = out;
    longer.pack_bits(0xabc, 12);
    CHECK(longer.data == Bytes{0xbd, 0x5e, 0});
    CHECK(longer.offset == 2);
    CHECK(longer.bit_offset == 1);

    out.encode_u8(7);
    out.pack_bits(511, 4);
    out.pack_bit(true);
    CHECK(out.data == Bytes{0xb8, 7, 0xf8});
    auto in = BitPackedByteStream::from_bytes(out.data);
    CHECK(in.unpack_bits(3) == 5);
    CHECK(in.unpack_bits(2) == 3);
    CHECK(in.decode_u8() == 7);
    CHECK(in.unpack_bits(4) == 15);
    CHECK(in.unpack_bit());
    CHECK(in.ok());

    auto cut = BitPackedByteStream::from_bytes({0xab});
    CHECK(cut.unpack_bits(12) == 0xab);
    CHECK(cut.offset == 1);
    CHECK(cut.bit_offset == 4);
    CHECK_FALSE(cut.ok());

    // writing changes only the bits of its field
    BitPackedByteStream over = BitPackedByteStream::from_bytes({0xff, 0xff});
    over.pack_bits(1, 1);
    over.pack_bits(0, 10);
    CHECK(over.data == Bytes{0x80, 0x1f});
}

TEST_CASE("reals in a few bits are clamped and rounded") {
    struct Case {
        int64_t stored;
        double read;
        std::function<void(BitPackedByteStream&)> pack;
        std::function<double(BitPackedByteStream&)> unpack;
        int bits;
    };
    using S = BitPackedByteStream;
    auto unsignedCase = [](double value, int64_t stored, double read) {
        return Case{stored, read, [=](S& s) { s.pack_unsigned_float(value, 26, 1000, 100); },
                    [](S& s) { return s.unpack_unsigned_float(26, 1000, 100); }, 26};
    };
    auto signedCase = [](double value, int bits, double factor, int64_t stored, double read) {
        return Case{stored, read, [=](S& s) { s.pack_signed_float(value, bits, factor); },
                    [=](S& s) { return s.unpack_signed_float(bits, factor); }, bits};
    };
    auto normalized = [](double value, int64_t stored, double read) {
        return Case{stored, read, [=](S& s) { s.pack_normalized(value, 8); },
                    [](S& s) { return s.unpack_normalized(8); }, 8};
    };
    auto rotation = [](double value, int64_t stored, double read) {
        return Case{stored, read, [=](S& s) { s.pack_rotation(value, 9); },
                    [](S& s) { return s.unpack_rotation(9); }, 9};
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
        auto raw = BitPackedByteStream::from_bytes(stream.data), in = raw;
        CHECK(raw.unpack_bits(c.bits) == c.stored);
        CHECK(c.unpack(in) == doctest::Approx(c.read));
    }
}

TEST_CASE("100,000 damaged packets: every reading loop ends, and takes no more than what came") {
    BitPackedByteStream whole;
    for (int i = 0; i < 8; ++i) {
        whole.encode_var(List{"player1", i, Dict{{"x", 1.5}}});
        whole.pack_bits(i, 5);
        whole.encode_vector({1, 2});
    }
    Random dice(5);
    auto anyByte = [&] { return uint8_t(dice.whole()); };
    for (int round = 0; round < 100'000; ++round) {
        Bytes bytes = whole.data;
        bytes.resize(size_t(dice.whole(0, int(bytes.size()))));
        for (int flips = dice.whole(0, 4); flips > 0 && !bytes.empty(); --flips)
            bytes[size_t(dice.whole(0, int(bytes.size()) - 1))] = anyByte();
        if (round % 8 == 0) std::ranges::generate(bytes, anyByte);
        auto in = BitPackedByteStream::from_bytes(bytes);
        size_t reads = 0;
        for (; in.is_not_finished(); ++reads) {
            switch (dice.whole(0, 4)) {
            case 0: in.decode_var(); break;
            case 1: in.unpack_bits(13); break;
            case 2: in.decode_half_vector(); break;
            case 3: REQUIRE(in.slice(size_t(in.decode_u64())).size() <= bytes.size()); break;
            default: in.decode_u8();
            }
            REQUIRE(reads <= bytes.size());
        }
    }
}
