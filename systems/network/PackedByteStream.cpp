/*
 * Moves one cursor through a byte array, for reading and writing alike. A read past the end
 * doesn't stop the caller: `advance` notes it in `ranOut`, which stays set until `clear`, so a
 * whole packet can be decoded and then checked once with `ok`.
 */
#include "systems/network/PackedByteStream.h"
#include "engine/core/ByteForm.h"
#include "engine/core/Text.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr size_t RESERVED_BYTES = 64; // bytes reserved at once, which is faster than growing
constexpr size_t LARGEST_OFFSET = SIZE_MAX / 2;

} // namespace

void PackedByteStream::align() {
    if (bitOffset == 0) return;
    ++offset;
    bitOffset = 0;
}
void PackedByteStream::advance(size_t n) {
    // The first test keeps the unsigned subtraction from wrapping. With 10 bytes and the cursor at
    // 8, n = 4 sets `ranOut` and moves the cursor to 12.
    if (offset > data.size() || data.size() - offset < n) ranOut = true;
    offset = std::min(offset + std::min(n, LARGEST_OFFSET), LARGEST_OFFSET); // can't overflow
}
void PackedByteStream::ensureSpace(size_t n) {
    align();
    if (data.size() >= offset + n) return;
    if (data.capacity() == 0) data.reserve(std::max(n, RESERVED_BYTES));
    data.resize(offset + n);
}
void PackedByteStream::clear() {
    data.clear();
    offset = 0;
    bitOffset = 0;
    ranOut = false;
}

void PackedByteStream::appendArray(std::span<const uint8_t> bytes) {
    data.insert(data.end(), bytes.begin(), bytes.end());
    offset = data.size();
}
// Returns a copy. If it is cut short, this stream's `ok` turns false, not that of the slice.
PackedByteStream PackedByteStream::slice(size_t n) {
    size_t from = std::min(offset, data.size());
    auto next = std::span(data).subspan(from, std::min(n, data.size() - from));
    advance(n);
    return fromBytes({next.begin(), next.end()});
}
Bytes PackedByteStream::remaining() {
    Bytes rest(data.begin() + long(std::min(offset, data.size())), data.end());
    offset = data.size();
    return rest;
}
std::string PackedByteStream::getStringFromUtf8() {
    offset = data.size();
    return textOf(characters({reinterpret_cast<const char*>(data.data()), data.size()}));
}

void PackedByteStream::encodeVar(const Value& value) {
    align();
    if (offset == data.size()) {
        writeValue(data, value);
        offset = data.size();
        return;
    }
    // Inside existing data the encoded length must be known first, so that `ensureSpace` can
    // extend the data before the old bytes are overwritten.
    Bytes bytes = toBytes(value);
    ensureSpace(bytes.size());
    std::copy(bytes.begin(), bytes.end(), data.begin() + long(offset));
    offset += bytes.size();
}
// True if a value contains a place outside any map: calculating with such cells could overflow.
static bool isBeyondAllMaps(const Value& value) {
    constexpr double FARTHEST_PLACE = 1e6; // pixels or cells
    if (value.isList()) return std::ranges::any_of(value.list(), isBeyondAllMaps);
    bool isPlace = value.kind() == Value::Kind::Vec2 || value.kind() == Value::Kind::Vec2i;
    return isPlace && std::max(std::abs(value.vec2().x), std::abs(value.vec2().y)) > FARTHEST_PLACE;
}
Value PackedByteStream::decodeVar() {
    align();
    size_t taken = 0;
    auto value = readValue(std::span(data).subspan(std::min(offset, data.size())), taken);
    offset += taken;
    // A readable value with a place too far out counts as invalid too, so `ok` tells the reader to
    // drop the packet.
    if (!value || isBeyondAllMaps(*value)) return ranOut = true, Value();
    return *value;
}
bool PackedByteStream::hasEncodedVar() const {
    // A const method can't call `align`, so this works out where it would put the cursor.
    size_t from = std::min(offset + (bitOffset > 0), data.size()), taken = 0;
    return readValue(std::span(data).subspan(from), taken).has_value();
}
Vec2 PackedByteStream::decodeVector() {
    // Declarators run from left to right, so x is read first, as `encodeVector` wrote it.
    double x = decodeFloat(), y = decodeFloat();
    return {x, y};
}
Vec2 PackedByteStream::decodeHalfVector() {
    double x = decodeHalf(), y = decodeHalf();
    return {x, y};
}
