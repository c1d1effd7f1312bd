// The bytes of a packet, written field by field. The reader must read the same types in the same order, as
// the packet doesn't name them. Numbers are little-endian; reading and writing share one cursor.
//
//     PackedByteStream out;                       auto in = PackedByteStream::from_bytes(received);
//     out.encode_u8(type);                        int type = in.decode_u8();
//     out.encode_vector(position);                Vec2 position = in.decode_vector();
//     send(out.data);                             if (!in.ok()) return; // cut short: drop it whole
#pragma once
#include "engine/core/Value.h"
#include <cstring>
#include <span>

class PackedByteStream {
public:
    Bytes data;
    size_t offset = 0; // index of the next byte to read or write

    static PackedByteStream from_bytes(Bytes bytes) { return PackedByteStream(std::move(bytes)); }
    PackedByteStream() = default;

    // False after a read beyond the end, or of an invalid value.
    bool ok() const { return !ranOut; }
    bool is_not_finished() const { return offset < data.size(); }
    bool is_empty() const { return data.empty(); }
    size_t size() const { return data.size(); }

    void resize(size_t n) { data.resize(n); }
    void ensure_space(size_t n); // makes room for n bytes after the cursor
    void clear();

    // Both append at the end of the data, not at the cursor, so that reserved bytes at the start are kept.
    void append_array(std::span<const uint8_t> bytes);
    void append_stream(const PackedByteStream& stream) { append_array(stream.data); }

    PackedByteStream slice(size_t n); // the next n bytes, or fewer at the end
    Bytes remaining();
    std::string get_string_from_utf8(); // reads all bytes, also those before the cursor
    PackedByteStream duplicate() const { return from_bytes(data); }

    // A number too large for its field loses its upper bits.
    void encode_bool(bool flag) { write(uint8_t(flag)); }
    void encode_u8(int64_t number) { write(uint8_t(number)); }
    void encode_s8(int64_t number) { write(int8_t(number)); }
    void encode_u16(int64_t number) { write(uint16_t(number)); }
    void encode_s16(int64_t number) { write(int16_t(number)); }
    void encode_u32(int64_t number) { write(uint32_t(number)); }
    void encode_s32(int64_t number) { write(int32_t(number)); }
    void encode_u64(int64_t number) { write(number); }
    void encode_s64(int64_t number) { write(number); }
    void encode_half(double number) { write(_Float16(number)); }
    void encode_float(double number) { write(float(number)); }
    void encode_double(double number) { write(number); }
    void encode_vector(Vec2 v) { encode_float(v.x), encode_float(v.y); }
    void encode_half_vector(Vec2 v) { encode_half(v.x), encode_half(v.y); }
    void encode_var(const Value& value);

    // Reading beyond the end gives 0; the cursor still moves on.
    bool decode_bool() { return read<uint8_t>(); }
    int decode_u8() { return read<uint8_t>(); }
    int decode_s8() { return read<int8_t>(); }
    int decode_u16() { return read<uint16_t>(); }
    int decode_s16() { return read<int16_t>(); }
    int64_t decode_u32() { return read<uint32_t>(); }
    int decode_s32() { return read<int32_t>(); }
    int64_t decode_u64() { return read<int64_t>(); }
    int64_t decode_s64() { return read<int64_t>(); }
    double decode_half() { return double(read<_Float16>()); }
    double decode_float() { return read<float>(); }
    double decode_double() { return read<double>(); }
    Vec2 decode_vector();
    Vec2 decode_half_vector();
    Value decode_var(); // if there is no valid value: none, and the cursor goes to the end
    bool has_encoded_var() const;

protected:
    explicit PackedByteStream(Bytes bytes) : data(std::move(bytes)) {}

    int bit_offset = 0; // bits already used of the byte at `offset`; only for BitPackedByteStream
    bool ranOut = false;

    void align();
    void advance(size_t n);

private:
    template <class T> void write(T field) {
        ensure_space(sizeof field);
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
