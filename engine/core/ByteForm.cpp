/*
 * Writes a value as a tag followed by its content, and reads it back by the same tags. Writing
 * goes through `put`, which calls itself for lists and dicts, and gives numbers the smallest form
 * that loses nothing. Reading runs through one Reader, whose `ok` turns false at the first fault
 * and makes all later reads fail, so the steps needn't each be checked. The writing and reading
 * halves must agree byte for byte.
 */
#include "engine/core/ByteForm.h"
#include "engine/core/TextForm.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

namespace {

// The first byte of each value says its kind. Stored files contain these numbers, so they may not change.
enum class Tag : uint8_t {
    // The order matters beyond the stored numbers: `putPacked` takes the largest tag of a list as
    // its widest form, so wider forms of a kind must come later.
    None,
    False,
    True,
    Whole8,
    Whole16,
    Whole32,
    Whole64,
    Real32,
    Real64,
    Vec2,
    Vec2i,
    Colour,
    Text,
    List,
    Dict,
    Bytes,
    Packed, // a list of one kind: tag of the entries, two unused bytes, 32-bit count, entries without tags
};

// ---- writing ----

template <class T> void put(Bytes& out, T plain) {
    auto from = reinterpret_cast<const uint8_t*>(&plain);
    out.insert(out.end(), from, from + sizeof plain);
}
// Writes seven bits in each byte; the highest bit says that another byte follows. Small counts take one byte.
void putCount(Bytes& out, size_t count) {
    // 300 is written as 0xAC 0x02: the low seven bits, 44, with the high bit set, then 300 >> 7 =
    // 2.
    for (; count >= 0x80; count >>= 7) out.push_back(uint8_t(count | 0x80));
    out.push_back(uint8_t(count));
}

// Converts there and back: 200 turns into -56 as int8_t, so it doesn't fit and takes 16 bits.
template <class T> bool fits(int64_t whole) { return whole == T(whole); }
// The tag of the smallest form that holds a number or vector; `None` for all other values.
Tag numberTag(const Value& value) {
    switch (value.kind()) {
    case Value::Kind::Whole: {
        int64_t whole = value.whole();
        return fits<int8_t>(whole)    ? Tag::Whole8
               : fits<int16_t>(whole) ? Tag::Whole16
               : fits<int32_t>(whole) ? Tag::Whole32
                                      : Tag::Whole64;
    }
    case Value::Kind::Real: {
        double real = value.real();
        // 0.5 is the same as a float and takes four bytes; 0.1 isn't and takes eight. The size is
        // tested before the conversion, as a double beyond the range of float has no defined
        // result. NaN is named apart because it equals nothing, not even itself.
        return std::isnan(real) || std::isinf(real) || (std::fabs(real) < 3e38 && real == float(real))
                   ? Tag::Real32
                   : Tag::Real64;
    }
    case Value::Kind::Vec2: return Tag::Vec2;
    case Value::Kind::Vec2i: return Tag::Vec2i;
    default: return Tag::None;
    }
}
// Writes no tag. In a packed list the given tag may be wider than this value alone would need.
void putNumber(Bytes& out, Tag tag, const Value& value) {
    switch (tag) {
    case Tag::Whole8: put(out, int8_t(value.whole())); break;
    case Tag::Whole16: put(out, int16_t(value.whole())); break;
    case Tag::Whole32: put(out, int32_t(value.whole())); break;
    case Tag::Whole64: put(out, value.whole()); break;
    case Tag::Real32: put(out, float(value.real())); break;
    case Tag::Real64: put(out, value.real()); break;
    case Tag::Vec2: put(out, value.vec2()); break;
    case Tag::Vec2i: put(out, value.cell()); break;
    default: break;
    }
}

// Looks at the whole list before it writes, so that after `false` nothing has been added to `out`
// and the caller can use the plain form. Whole and real numbers in one list count as different
// kinds.
bool putPacked(Bytes& out, const List& list) {
    Tag widest = Tag::None;
    for (auto& entry : list) {
        Tag tag = numberTag(entry);
        if (tag == Tag::None || entry.kind() != list[0].kind()) return false;
        widest = std::max(widest, tag);
    }
    if (list.empty()) return false;
    // With the count this header takes 8 bytes. The list 1, 300 needs Whole16 for both entries and
    // so takes 12 bytes in all.
    out.insert(out.end(), {uint8_t(Tag::Packed), uint8_t(widest), 0, 0});
    put(out, uint32_t(list.size()));
    for (auto& entry : list) putNumber(out, widest, entry);
    return true;
}

void put(Bytes& out, const Value& value, int depth) {
    auto start = [&](Tag tag, size_t count) {
        out.push_back(uint8_t(tag));
        putCount(out, count);
    };
    if (Tag tag = numberTag(value); tag != Tag::None) {
        out.push_back(uint8_t(tag));
        return putNumber(out, tag, value);
    }
    // A value that lies too deep becomes a single None, so the number of entries written before it
    // still holds.
    switch (isTooDeep(value, depth) ? Value::Kind::None : value.kind()) {
    case Value::Kind::Bool: out.push_back(uint8_t(value ? Tag::True : Tag::False)); break;
    case Value::Kind::Colour:
        out.push_back(uint8_t(Tag::Colour));
        put(out, value.colour());
        break;
    case Value::Kind::Text:
        start(Tag::Text, value.text().size());
        out.insert(out.end(), value.text().begin(), value.text().end());
        break;
    case Value::Kind::Bytes:
        start(Tag::Bytes, value.bytes().size());
        out.insert(out.end(), value.bytes().begin(), value.bytes().end());
        break;
    case Value::Kind::List:
        if (putPacked(out, value.list())) break;
        start(Tag::List, value.list().size());
        for (auto& entry : value.list()) put(out, entry, depth + 1);
        break;
    case Value::Kind::Dict:
        start(Tag::Dict, value.dict().size());
        for (auto& [key, held] : value.dict()) {
            put(out, key, depth + 1);
            put(out, held, depth + 1);
        }
        break;
    default: out.push_back(uint8_t(Tag::None)); break;
    }
}

// ---- reading ----

// Reads values from bytes. After the first fault `ok` is false and nothing more is read.
struct Reader {
    std::span<const uint8_t> rest;
    size_t mostValues;
    bool ok = true;
    size_t count = 0;

    const uint8_t* take(size_t size) {
        // Nothing is taken on a fault, and later calls fail too, even if they ask for less.
        if (!ok || rest.size() < size) return ok = false, nullptr;
        auto from = rest.data();
        rest = rest.subspan(size);
        return from;
    }
    template <class T> T get() {
        // Zero after a fault, so callers look at `ok` before they rely on the result.
        T plain{};
        if (auto from = take(sizeof plain)) std::memcpy(&plain, from, sizeof plain);
        return plain;
    }
    // Each entry takes at least a byte, so a count above the remaining bytes is a fault.
    size_t getCount() {
        size_t all = 0;
        // At most five bytes are read, which stops an endless row of continued bytes. 0xAC 0x02
        // gives 44 + (2 << 7) = 300.
        for (int shift = 0; shift < 35; shift += 7) {
            auto part = get<uint8_t>();
            all |= size_t(part & 0x7f) << shift;
            if (part < 0x80) {
                // A byte that couldn't be read arrives here as 0, so `ok` may already be false.
                ok = ok && all <= rest.size();
                return ok ? all : 0;
            }
        }
        return ok = false, 0;
    }

    Value number(Tag tag) {
        switch (tag) {
        case Tag::Whole8: return get<int8_t>();
        case Tag::Whole16: return get<int16_t>();
        case Tag::Whole32: return get<int32_t>();
        case Tag::Whole64: return get<int64_t>();
        case Tag::Real32: return get<float>();
        case Tag::Real64: return get<double>();
        case Tag::Vec2: return get<Vec2>();
        case Tag::Vec2i: return get<Vec2i>();
        default: ok = false; return {};
        }
    }
    Value packed() {
        Tag tag = get<Tag>();
        take(2);
        auto entries = get<uint32_t>();
        // Tested before memory is reserved, so a damaged count can't ask for more entries than
        // there are bytes. The entries count towards `mostValues` although they don't pass through
        // `value`.
        if (entries > rest.size() || (count += entries) > mostValues) ok = false;
        List list;
        if (ok) list->reserve(entries);
        for (uint32_t i = 0; ok && i < entries; ++i) list.push(number(tag));
        return list;
    }
    Value value(int depth) {
        // The depth limit also bounds how far this method calls itself. After a fault here `get`
        // takes nothing more.
        if (depth > DEEPEST_VALUE || ++count > mostValues) ok = false;
        Tag tag = get<Tag>();
        if (!ok) return {};
        switch (tag) {
        case Tag::None: return {};
        case Tag::False: return false;
        case Tag::True: return true;
        case Tag::Colour: return get<Colour>();
        case Tag::Text: {
            size_t size = getCount();
            auto from = reinterpret_cast<const char*>(take(size));
            // After a fault `from` is null, so it is used only if `ok`.
            return ok ? std::string(from, size) : std::string();
        }
        case Tag::Bytes: {
            size_t size = getCount();
            auto from = take(size);
            return ok ? Bytes(from, from + size) : Bytes();
        }
        case Tag::List: {
            List list;
            for (size_t left = getCount(); ok && left > 0; --left) list.push(value(depth + 1));
            return list;
        }
        case Tag::Dict: {
            Dict dict;
            for (size_t left = getCount(); ok && left > 0; --left) {
                // The key is read in a statement of its own, because C++ doesn't fix the order in
                // which arguments are evaluated, and the key's bytes come first.
                Value key = value(depth + 1);
                dict.set(key, value(depth + 1));
            }
            return dict;
        }
        case Tag::Packed: return packed();
        // An unknown tag ends up here as well, and `number` makes it a fault.
        default: return number(tag);
        }
    }
};

} // namespace

void writeValue(Bytes& out, const Value& value) { put(out, value, 0); }
Bytes toBytes(const Value& value) {
    Bytes out;
    writeValue(out, value);
    return out;
}

std::optional<Value> readValue(std::span<const uint8_t> from, size_t& taken, size_t mostValues) {
    Reader reader{from, mostValues};
    Value read = reader.value(0);
    // A fault also discards what was read up to it, and the caller gets no partial list.
    taken = reader.ok ? from.size() - reader.rest.size() : from.size();
    if (!reader.ok) return {};
    return read;
}
Value fromBytes(std::span<const uint8_t> from) {
    size_t taken = 0;
    return readValue(from, taken).value_or(Value());
}

bool isFinite(const Value& value) {
    switch (value.kind()) {
    case Value::Kind::Real: return std::isfinite(value.real());
    case Value::Kind::Vec2: return std::isfinite(value.vec2().x) && std::isfinite(value.vec2().y);
    case Value::Kind::Colour: {
        Colour c = value.colour();
        return std::isfinite(c.r + c.g + c.b + c.a);
    }
    case Value::Kind::List: return std::ranges::all_of(value.list(), isFinite);
    case Value::Kind::Dict:
        return std::ranges::all_of(value.dict(),
                                   [](auto& entry) { return isFinite(entry.key) && isFinite(entry.value); });
    default: return true;
    }
}
