// A byte stream whose fields may also be 1 to 64 bits wide, for small packets.
// Bits are written from the highest of each byte down and may cross bytes. A normal field begins at the next
// whole byte.
#pragma once
#include "systems/network/PackedByteStream.h"

class BitPackedByteStream : public PackedByteStream {
public:
    using PackedByteStream::bit_offset;

    static BitPackedByteStream from_bytes(Bytes bytes) { return BitPackedByteStream(std::move(bytes)); }
    BitPackedByteStream() = default;

    void align_to_byte() { align(); }

    void pack_bits(int64_t value, int bits); // writes the lowest bits of `value`
    int64_t unpack_bits(int bits);           // never negative below 64 bits
    void pack_bit(bool flag) { pack_bits(flag, 1); }
    bool unpack_bit() { return unpack_bits(1); }

    // Rounds a real to steps of 1 / factor, counted from -offset up (unsigned) or to both sides of it
    // (signed). Values outside the range are clamped.
    void pack_unsigned_float(double value, int bits, double factor, double offset = 0);
    double unpack_unsigned_float(int bits, double factor, double offset = 0);
    void pack_signed_float(double value, int bits, double factor, double offset = 0);
    double unpack_signed_float(int bits, double factor, double offset = 0);

    void pack_normalized(double value, int bits); // 0 <= value < 1
    double unpack_normalized(int bits);
    void pack_rotation(double angle, int bits); // -π <= angle < π
    double unpack_rotation(int bits);

private:
    explicit BitPackedByteStream(Bytes bytes) : PackedByteStream(std::move(bytes)) {}
};
