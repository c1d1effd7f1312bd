// A byte stream whose fields may also have any number of bits, up to 64, and reals squeezed into such fields.
// Bits fill each byte from its highest down and run on across bytes; a byte field begins at the next whole
// byte.
#pragma once
#include "systems/network/PackedByteStream.h"

class BitPackedByteStream : public PackedByteStream {
public:
    using PackedByteStream::bit_offset;

    static BitPackedByteStream from_bytes(Bytes bytes) { return BitPackedByteStream(std::move(bytes)); }
    BitPackedByteStream() = default;

    void align_to_byte() { align(); }

    void pack_bits(int64_t value, int bits); // the lowest ones
    int64_t unpack_bits(int bits); // never negative below 64; past the end, the bits that were there
    void pack_bit(bool flag) { pack_bits(flag, 1); }
    bool unpack_bit() { return unpack_bits(1); }

    // Steps of 1 / factor from -offset up (unsigned) or around -offset (signed); what lies outside is
    // clamped.
    void pack_unsigned_float(double value, int bits, double factor, double offset = 0);
    double unpack_unsigned_float(int bits, double factor, double offset = 0);
    void pack_signed_float(double value, int bits, double factor, double offset = 0);
    double unpack_signed_float(int bits, double factor, double offset = 0);

    void pack_normalized(double value, int bits); // from 0 to just below 1
    double unpack_normalized(int bits);
    void pack_rotation(double angle, int bits); // from -π to just below π
    double unpack_rotation(int bits);

private:
    explicit BitPackedByteStream(Bytes bytes) : PackedByteStream(std::move(bytes)) {}
};
