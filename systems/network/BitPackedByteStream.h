// A byte stream whose fields may also be 1 to 64 bits wide, for small packets.
// Bits are written from the highest of each byte down and may cross bytes. A normal field begins at the next
// whole byte.
#pragma once
#include "systems/network/PackedByteStream.h"

class BitPackedByteStream : public PackedByteStream {
public:
    using PackedByteStream::bitOffset;

    static BitPackedByteStream fromBytes(Bytes bytes) { return BitPackedByteStream(std::move(bytes)); }
    BitPackedByteStream() = default;

    void alignToByte() { align(); }

    void packBits(int64_t value, int bits); // writes the lowest bits of `value`
    int64_t unpackBits(int bits);           // with fewer than 64 bits never negative
    void packBit(bool flag) { packBits(flag, 1); }
    bool unpackBit() { return unpackBits(1); }

    // Rounds a real to steps of 1 / factor, counted from -offset up (unsigned) or to both sides of it
    // (signed). Values outside the range are clamped.
    void packUnsignedFloat(double value, int bits, double factor, double offset = 0);
    double unpackUnsignedFloat(int bits, double factor, double offset = 0);
    void packSignedFloat(double value, int bits, double factor, double offset = 0);
    double unpackSignedFloat(int bits, double factor, double offset = 0);

    void packNormalized(double value, int bits); // 0 <= value < 1
    double unpackNormalized(int bits);
    void packRotation(double angle, int bits); // -π <= angle < π
    double unpackRotation(int bits);

private:
    explicit BitPackedByteStream(Bytes bytes) : PackedByteStream(std::move(bytes)) {}
};
