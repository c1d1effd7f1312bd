// The bytes of a packet, written field by field. The reader must read the same types in the same order, as
// the packet doesn't name them. Numbers are little-endian; reading and writing share one cursor.
//
//     PackedByteStream out;                       auto in = PackedByteStream::fromBytes(received);
//     out.encodeU8(type);                         int type = in.decodeU8();
//     out.encodeVector(position);                 Vec2 position = in.decodeVector();
//     send(out.data);                             if (!in.ok()) return; // cut short: drop it whole
#pragma once
#include "engine/core/Value.h"
#include <cstring>
#include <span>

class PackedByteStream {
public:
    Bytes data;
    size_t offset = 0; // index of the next byte to read or write

    static PackedByteStream fromBytes(Bytes bytes) { return PackedByteStream(std::move(bytes)); }
    PackedByteStream() = default;

    // False after a read beyond the end, or of an invalid value.
    bool ok() const { return !ranOut; }
    bool isNotFinished() const { return offset < data.size(); }
    bool isEmpty() const { return data.empty(); }
    size_t size() const { return data.size(); }

    void resize(size_t n) { data.resize(n); }
    void ensureSpace(size_t n); // makes room for n bytes after the cursor
    void clear();

    // appendArray and appendStream write at the end of the data, not at the cursor, so that reserved bytes at
    // the start are kept.
    void appendArray(std::span<const uint8_t> bytes);
    void appendStream(const PackedByteStream& stream) { appendArray(stream.data); }

    PackedByteStream slice(size_t n); // the next n bytes, or fewer at the end
    Bytes remaining();
    std::string getStringFromUtf8(); // reads all bytes, also those before the cursor
    PackedByteStream duplicate() const { return fromBytes(data); }

    // A number too large for its field loses its upper bits.
    void encodeBool(bool flag) { write(uint8_t(flag)); }
    void encodeU8(int64_t number) { write(uint8_t(number)); }
    void encodeS8(int64_t number) { write(int8_t(number)); }
    void encodeU16(int64_t number) { write(uint16_t(number)); }
    void encodeS16(int64_t number) { write(int16_t(number)); }
    void encodeU32(int64_t number) { write(uint32_t(number)); }
    void encodeS32(int64_t number) { write(int32_t(number)); }
    void encodeU64(int64_t number) { write(number); }
    void encodeS64(int64_t number) { write(number); }
    void encodeHalf(double number) { write(_Float16(number)); }
    void encodeFloat(double number) { write(float(number)); }
    void encodeDouble(double number) { write(number); }
    void encodeVector(Vec2 v) { encodeFloat(v.x), encodeFloat(v.y); }
    void encodeHalfVector(Vec2 v) { encodeHalf(v.x), encodeHalf(v.y); }
    void encodeVar(const Value& value);

    // Reading beyond the end gives 0; the cursor still moves on.
    bool decodeBool() { return read<uint8_t>(); }
    int decodeU8() { return read<uint8_t>(); }
    int decodeS8() { return read<int8_t>(); }
    int decodeU16() { return read<uint16_t>(); }
    int decodeS16() { return read<int16_t>(); }
    int64_t decodeU32() { return read<uint32_t>(); }
    int decodeS32() { return read<int32_t>(); }
    int64_t decodeU64() { return read<int64_t>(); }
    int64_t decodeS64() { return read<int64_t>(); }
    double decodeHalf() { return double(read<_Float16>()); }
    double decodeFloat() { return read<float>(); }
    double decodeDouble() { return read<double>(); }
    Vec2 decodeVector();
    Vec2 decodeHalfVector();
    Value decodeVar(); // none if there is no valid value; `ok` is false then
    bool hasEncodedVar() const;

protected:
    explicit PackedByteStream(Bytes bytes) : data(std::move(bytes)) {}

    int bitOffset = 0; // bits already used of the byte at `offset`; only for BitPackedByteStream
    bool ranOut = false;

    void align();
    void advance(size_t n);

private:
    template <class T> void write(T field) {
        ensureSpace(sizeof field);
        std::memcpy(data.data() + offset, &field, sizeof field);
        offset += sizeof field;
    }
    template <class T> T read() {
        align();
        T field{};
        if (offset <= data.size() && data.size() - offset >= sizeof field)
            std::memcpy(&field, data.data() + offset, sizeof field);
        advance(sizeof field);
        return field;
    }
};
