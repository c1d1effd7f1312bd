// Writes or reads the fields of a packet, so that one list of fields serves both.
//   void Driller::record(Record& r) { Super::record(r), r.choice(phase, Phase::DIE), r.real(damageSum); }
#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Random.h"
#include "systems/network/PackedByteStream.h"
#include <cmath>

class Record {
public:
    Record(PackedByteStream& bytes, bool reads) : bytes(bytes), reads(reads) {}
    PackedByteStream& bytes;
    const bool reads;
    // True if the packet was complete and all its numbers are valid.
    bool ok() const { return sound && bytes.ok(); }
    void refuse() { sound = false; } // marks the whole packet as invalid

    void flag(bool& field) { reads ? void(field = bytes.decodeBool()) : bytes.encodeBool(field); }
    template <class T> void byte(T& field) {
        reads ? void(field = T(bytes.decodeU8())) : bytes.encodeU8(int64_t(field));
    }
    // A value of an enum; those above `last` are invalid.
    template <class T> void choice(T& field, T last) {
        byte(field);
        if (field > last) refuse();
    }
    void whole(int& field) { reads ? void(field = bytes.decodeS32()) : bytes.encodeS32(field); }
    void id(int64_t& field) { reads ? void(field = bytes.decodeU32()) : bytes.encodeU32(field); }
    template <class T> void real(T& field) {
        if (!reads) return bytes.encodeFloat(double(field));
        field = T(bytes.decodeFloat());
        sound &= std::isfinite(field);
    }
    void share(double& field) { // between 0 and 1
        real(field);
        sound &= field >= 0 && field <= 1;
    }
    void text(std::string& field) { reads ? void(field = bytes.decodeVar().text()) : bytes.encodeVar(field); }
    void vector(Vec2& field) {
        if (!reads) return bytes.encodeVector(field);
        field = bytes.decodeVector();
        sound &= field.isFinite();
    }
    // Up to 255 entries:  r.list(aims, [&](Vec2& aim) { r.vector(aim); });
    template <class List> void list(List& field, auto entry) {
        size_t count = field.size();
        byte(count);
        field.resize(count);
        for (auto& each : field) entry(each);
    }
    void curve(Curve& field) {
        auto points = field.points();
        list(points, [this](Curve::Point& p) { vector(p.position), vector(p.in), vector(p.out); });
        if (reads) field = Curve(ok() ? points : std::vector<Curve::Point>());
    }
    // The state of a random generator, so that the reader's generator continues with the same numbers.
    void dice(Random& field) {
        if (!reads) return bytes.encodeU64(int64_t(field.seed())), bytes.encodeU64(int64_t(field.state()));
        field.setSeed(uint64_t(bytes.decodeU64()));
        field.setState(uint64_t(bytes.decodeU64()));
    }

private:
    bool sound = true;
};
