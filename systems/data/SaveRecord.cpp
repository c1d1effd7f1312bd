/*
 * Runs the keep of an object to write its fields, to read them, or to try a packet without effect.
 * Saved runs go through a Dict with named fields, packets through a byte stream in the order of
 * the calls in keep. The remaining functions serve the templates of the header: they convert
 * single values for saves and choose the width of whole numbers in packets.
 */
#include "systems/data/SaveRecord.h"
#include "engine/core/TextForm.h"

// ---- objects ----

Dict Saveable::serialize() const {
    SaveRecord record(Dict(), SaveRecord::WRITING);
    const_cast<Saveable*>(this)->keep(record); // safe, as `keep` changes nothing while it writes
    return record.save;
}
void Saveable::deserialize(const Dict& data) {
    SaveRecord record(data, SaveRecord::READING);
    keep(record);
}
void Saveable::writeTo(PackedByteStream& out) const {
    SaveRecord record(out, SaveRecord::WRITING);
    const_cast<Saveable*>(this)->keep(record);
}
bool Saveable::readFrom(PackedByteStream& in) {
    size_t start = in.offset;
    SaveRecord trial(in, SaveRecord::TRYING);
    keep(trial);
    if (!trial.makesSense || !in.ok()) return false;
    // Both passes read the same bytes, so the second must begin where the trial did. After a
    // failed trial the offset stays where that ended.
    in.offset = start;
    SaveRecord record(in, SaveRecord::READING);
    keep(record);
    return true;
}

SaveRecord& SaveRecord::as(Name kind, int priority) {
    // Packets carry no such data, and reading ignores it.
    if (packet || mode != WRITING) return *this;
    save.set("meta.priority", priority);
    save.set("meta.kind", kind);
    return *this;
}

// ---- plain values ----

Value SaveRecord::toSave(const Value& plain) {
    using enum Value::Kind;
    // The first element decides for the whole list; an empty list stays a list.
    bool isCells = plain.isList() && !plain.list().empty() && plain.list()[0].kind() == Vec2i;
    return isCells || plain.kind() == Vec2 || plain.kind() == Vec2i ? Value(toText(plain)) : plain;
}

Value SaveRecord::plain(const Value& saved, Value::Kind wanted) {
    using enum Value::Kind;
    Value value = saved;
    // If a text is wanted, it isn't parsed, so a name such as "12" stays a text.
    if (saved.isText() && wanted != Text) value = fromText(saved.text()).value_or(Value());
    if (value.kind() == Vec2 || value.kind() == Vec2i) {
        auto at = value.vec2();
        return (wanted == Vec2 || wanted == Vec2i) && std::isfinite(at.x) && std::isfinite(at.y) ? value
                                                                                                 : Value();
    }
    // Numbers pass for each of the three kinds, and the caller converts them; infinity and NaN
    // count as invalid.
    if (value.isNumber())
        return (wanted == Whole || wanted == Real || wanted == Bool) && std::isfinite(value.real()) ? value
                                                                                                    : Value();
    return value.kind() == wanted ? value : Value();
}

void SaveRecord::encodeWhole(int64_t number, size_t width) {
    switch (width) {
    case 1: return packet->encodeU8(number);
    case 2: return packet->encodeU16(number);
    case 4: return packet->encodeU32(number);
    default: return packet->encodeS64(number);
    }
}
// The sign matters only here: the byte 255 is -1 for a signed field and 255 for an unsigned one.
int64_t SaveRecord::decodeWhole(size_t width, bool isSigned) {
    switch (width) {
    case 1: return isSigned ? packet->decodeS8() : packet->decodeU8();
    case 2: return isSigned ? packet->decodeS16() : packet->decodeU16();
    case 4: return isSigned ? packet->decodeS32() : packet->decodeU32();
    default: return packet->decodeS64();
    }
}
