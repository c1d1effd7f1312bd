/*
 * Packs numbers of any bit width one after the other and reads them back. Reals first become whole
 * steps, then go through `packBits` and `unpackBits`, which share the cursor `offset` and
 * `bitOffset` with the base class. Nothing in the data tells widths or factors, so a reader must
 * ask for the same fields with the same arguments in the same order.
 */
#include "systems/network/BitPackedByteStream.h"
#include <algorithm>
#include <cmath>

namespace {

// Rounds to the nearest step, halves away from zero. NaN counts as 0.
int64_t step(double value, double factor, double offset, double least, double most) {
    // The clamp would let NaN through, and converting NaN to an integer is undefined.
    if (std::isnan(value)) value = 0;
    return int64_t(std::clamp(std::round((value + offset) * factor), least, most));
}
// Maps -π to the lowest signed step. π itself would be one step too high and is clamped: with 8
// bits it becomes 127 and is read as 3.117.
double factorOfRotation(int bits) { return std::ldexp(1, bits - 1) / M_PI; }

} // namespace

void BitPackedByteStream::packBits(int64_t value, int bits) {
    size_t end = offset * 8 + size_t(bitOffset + bits);
    if (data.size() * 8 < end) data.resize((end + 7) / 8);
    while (bits > 0) {
        int room = 8 - bitOffset, now = std::min(room, bits), shift = room - now;
        uint8_t mask = uint8_t(((1 << now) - 1) << shift);
        uint8_t part = uint8_t(uint64_t(value) >> (bits - now) << shift);
        // The mask keeps neighbouring bits and cuts off the higher bits of `value`, which are
        // already written. With 6 bits used, the 5 bits 10110 put 10 at the end of this byte and
        // 110 at the start of the next.
        data[offset] = uint8_t((data[offset] & ~mask) | (part & mask));
        bits -= now;
        bitOffset += now;
        if (bitOffset == 8) align();
    }
}

// Past the end it sets `ranOut` and returns what it has read so far, so callers must check the
// flag.
int64_t BitPackedByteStream::unpackBits(int bits) {
    uint64_t value = 0;
    while (bits > 0) {
        int room = 8 - bitOffset, now = std::min(room, bits);
        if (offset < data.size())
            value = value << now | (data[offset] >> (room - now) & ((1 << now) - 1));
        else
            ranOut = true;
        bits -= now;
        bitOffset += now;
        if (bitOffset == 8) align();
    }
    return int64_t(value);
}

void BitPackedByteStream::packUnsignedFloat(double value, int bits, double factor, double offset) {
    packBits(step(value, factor, offset, 0, std::ldexp(1, bits) - 1), bits);
}
double BitPackedByteStream::unpackUnsignedFloat(int bits, double factor, double offset) {
    return double(unpackBits(bits)) / factor - offset;
}
void BitPackedByteStream::packSignedFloat(double value, int bits, double factor, double offset) {
    double half = std::ldexp(1, bits - 1);
    packBits(step(value, factor, offset, -half, half - 1), bits);
}
double BitPackedByteStream::unpackSignedFloat(int bits, double factor, double offset) {
    double field = double(unpackBits(bits)), half = std::ldexp(1, bits - 1);
    // Undoes two's complement: with 4 bits, -3 is stored as 13, and 13 - 16 gives -3 again.
    return (field >= half ? field - 2 * half : field) / factor - offset;
}

void BitPackedByteStream::packNormalized(double value, int bits) {
    packUnsignedFloat(value, bits, std::ldexp(1, bits));
}
double BitPackedByteStream::unpackNormalized(int bits) {
    return unpackUnsignedFloat(bits, std::ldexp(1, bits));
}
void BitPackedByteStream::packRotation(double angle, int bits) {
    packSignedFloat(angle, bits, factorOfRotation(bits));
}
double BitPackedByteStream::unpackRotation(int bits) {
    return unpackSignedFloat(bits, factorOfRotation(bits));
}
