// Lists the state of an object once, in `keep`: for saved runs, for players who join, and for updates to
// other peers.
//
//   void Converter::keep(SaveRecord& save) {
//       CellarGadget::keep(save);
//       save("state", state, State::READY)("processingCountdown", processingCountdown);
//       if (save.isReading() && isInTree()) show();
//   }
//
// Saves contain the fields by name. A missing or invalid field keeps its present value.
// Packets contain them in order, without names. They are first read without effect, so a damaged packet
// changes nothing. So `keep` must always list the same fields, whatever their values are.
//
// Fields are plain values, cells, enumerations with their last value, lists, tables, or types with `keep`.
#pragma once
#include "systems/network/PackedByteStream.h"
#include <cmath>

class SaveRecord;

// Base of objects in saved runs. Put them into the group "saveable". Their scene, place and team are
// saved, too.
struct Saveable {
    virtual ~Saveable() = default;
    // `keep` is also called for nodes that are hidden or outside the tree. It must not play sounds or use the
    // mine then.
    virtual void keep(SaveRecord& save) = 0;

    Dict serialize() const;
    void deserialize(const Dict& data);
    void writeTo(PackedByteStream& out) const;
    bool readFrom(PackedByteStream& in); // false if the data is damaged: then nothing has changed
};

class SaveRecord {
public:
    using Name = std::string_view;

    bool isReading() const { return mode == READING; } // true: all fields listed so far have been loaded
    bool isForPeers() const { return packet; }

    template <class T> SaveRecord& operator()(Name name, T& field) {
        static_assert(!std::is_enum_v<T>, "say which is its last value: a packet may hold any");
        return pass(name, field);
    }
    template <class E>
        requires std::is_enum_v<E>
    SaveRecord& operator()(Name name, E& field, E last) {
        auto number = uint8_t(field);
        if (packet && mode != WRITING)
            makesSense &= decode(number) && number <= uint8_t(last);
        else
            pass(name, number);
        if (isReading() && number <= uint8_t(last)) field = E(number);
        return *this;
    }
    // forPeers is for fields that only packets contain, such as a target, and forSaves for fields that only
    // saves contain.
    template <class T> SaveRecord& forPeers(T& field) { return packet ? pass("", field) : *this; }
    template <class T> SaveRecord& forSaves(Name name, T& field) {
        return packet ? *this : pass(name, field);
    }
    // Says how a saved run restores the object; lower priorities come first. Kinds: a "station" exists
    // already, as the stage or an upgrade has created it; a "generic" object is created from its scene if it
    // is missing.
    SaveRecord& as(Name kind, int priority);

private:
    friend struct Saveable;
    enum Mode : uint8_t { WRITING, TRYING, READING };
    SaveRecord(Dict save, Mode mode) : save(std::move(save)), mode(mode) {}
    SaveRecord(PackedByteStream& packet, Mode mode) : packet(&packet), mode(mode) {}

    template <class T> static constexpr bool HAS_KEEP =
        requires(T& field, SaveRecord& save) { field.keep(save); };
    template <class T> static constexpr bool IS_LIST = IsVector<T>::value && !std::is_same_v<T, Bytes>;
    template <class T> static constexpr bool IS_TABLE = requires { typename T::mapped_type; };
    template <class T> static constexpr bool IS_CELLS = std::is_same_v<T, std::vector<Vec2i>>;

    template <class T> SaveRecord& pass(Name name, T& field) {
        if (mode == WRITING) {
            packet ? encode(field) : save.set(name, toSave(field));
            return *this;
        }
        T taken = field;
        const Value* saved = packet ? nullptr : save.find(name);
        bool isGood = packet ? decode(taken) : saved && fromSave(*saved, taken);
        if (isGood && isReading()) field = std::move(taken);
        return *this;
    }

    // ---- saves ----
    static Value toSave(const Value& plain); // writes vectors and lists of cells as texts, as JSON lacks them
    static Value plain(const Value& saved, Value::Kind wanted); // none if `saved` is of another kind

    template <class T> static Value toSave(T& field) {
        if constexpr (HAS_KEEP<T>) {
            SaveRecord inner(Dict(), WRITING);
            field.keep(inner);
            return inner.save;
        } else if constexpr (IS_LIST<T> && !IS_CELLS<T>) {
            List list;
            for (auto& entry : field) list.push(toSave(entry));
            return list;
        } else if constexpr (IS_TABLE<T>) {
            Dict table;
            for (auto& [key, entry] : field) table.set(toSave(Value(key)), toSave(entry));
            return table;
        } else
            return toSave(Value(field));
    }
    template <class T> static bool fromSave(const Value& saved, T& field) {
        if constexpr (HAS_KEEP<T>) {
            SaveRecord inner(saved.dict(), READING);
            field.keep(inner);
            return saved.isDict();
        } else if constexpr (IS_LIST<T> && !IS_CELLS<T>) {
            field.clear();
            for (auto& entry : saved.list())
                if (typename T::value_type taken{}; fromSave(entry, taken)) field.push_back(std::move(taken));
            return saved.isList();
        } else if constexpr (IS_TABLE<T>) {
            field.clear();
            for (auto& [name, entry] : saved.dict()) {
                typename T::key_type key{};
                typename T::mapped_type taken{};
                if (fromSave(name, key) && fromSave(entry, taken))
                    field.insert_or_assign(key, std::move(taken));
            }
            return saved.isDict();
        } else if constexpr (std::is_same_v<T, Value>)
            return field = saved, true;
        else {
            Value value = plain(saved, Value(T()).kind());
            if (!value.isNone()) field = value.as<T>();
            return !value.isNone();
        }
    }

    // ---- packets ----
    template <class T> void encode(T& field) {
        if constexpr (HAS_KEEP<T>)
            field.keep(*this);
        else if constexpr (IS_LIST<T> || IS_TABLE<T>) {
            packet->encodeU16(int64_t(field.size()));
            for (auto& entry : field) {
                if constexpr (IS_TABLE<T>) {
                    auto key = entry.first;
                    encode(key), encode(entry.second);
                } else
                    encode(entry);
            }
        } else if constexpr (std::is_integral_v<T>)
            encodeWhole(int64_t(field), sizeof field);
        else if constexpr (std::is_floating_point_v<T>)
            packet->encodeFloat(field);
        else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec2i>)
            packet->encodeVector(Vec2(field));
        else
            packet->encodeVar(Value(field));
    }
    template <class T> bool decode(T& field) {
        if constexpr (HAS_KEEP<T>)
            field.keep(*this);
        else if constexpr (IS_LIST<T> || IS_TABLE<T>) {
            field.clear();
            for (int left = packet->decodeU16(); left > 0 && packet->ok(); --left) {
                if constexpr (IS_TABLE<T>) {
                    typename T::key_type key{};
                    typename T::mapped_type taken{};
                    if (decode(key) && decode(taken)) field.insert_or_assign(key, std::move(taken));
                } else if (typename T::value_type taken{}; decode(taken))
                    field.push_back(std::move(taken));
            }
        } else if constexpr (std::is_integral_v<T>)
            field = T(decodeWhole(sizeof field, std::is_signed_v<T>));
        else if constexpr (std::is_floating_point_v<T>)
            makesSense &= std::isfinite(field = T(packet->decodeFloat()));
        else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec2i>) {
            Vec2 at = packet->decodeVector();
            makesSense &= std::isfinite(at.x) && std::isfinite(at.y);
            if (makesSense) field = T(at);
        } else
            field = packet->decodeVar().as<T>();
        return makesSense && packet->ok();
    }
    void encodeWhole(int64_t number, size_t width);
    int64_t decodeWhole(size_t width, bool isSigned);

    Dict save;
    PackedByteStream* packet = nullptr;
    Mode mode;
    bool makesSense = true; // false once the packet contained an invalid value
};
