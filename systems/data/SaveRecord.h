// What a thing is made of, named once: for the saved run, for who joins, and for each change that peers hear
// of.
//
//   void Farm::keep(SaveRecord& save) {
//       CellarGadget::keep(save);
//       save("ripe", ripe)("growth", growth)("phase", phase, Phase::LAST);
//       if (save.isReading()) showGrowth();
//   }
//
// In a save the fields go by name: one that is missing, of another kind or no finite number stays as it is.
// In a packet they go in their order, each as wide as its type; one that is cut short or makes no sense
// changes nothing, as all of it is first read without effect. So no field may decide whether another one is
// there.
//
// It takes plain values, cells, enumerations with their last value, lists, tables, and whatever has a `keep`.
#pragma once
#include "systems/network/PackedByteStream.h"
#include <cmath>

class SaveRecord;

// In the group "saveable": a part of the saved run, which keeps class, place and team by itself.
struct Saveable {
    virtual ~Saveable() = default;
    // Also for a copy that is still hidden or outside the tree: then it must not sound or look for the mine.
    virtual void keep(SaveRecord& save) = 0;

    Dict serialize() const;
    void deserialize(const Dict& data); // once it stands in the tree
    void writeTo(PackedByteStream& out) const;
    bool readFrom(PackedByteStream& in); // all of it, or false and nothing
};

class SaveRecord {
public:
    using Name = std::string_view;

    bool isReading() const { return mode == READING; } // what was kept has just taken effect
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
    // What peers need and saves don't, such as a target; and what peers know without being told.
    template <class T> SaveRecord& forPeers(T& field) { return packet ? pass("", field) : *this; }
    template <class T> SaveRecord& forSaves(Name name, T& field) {
        return packet ? *this : pass(name, field);
    }
    // How a save treats it: those with a low number come back first.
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
    static Value toSave(const Value& plain); // JSON has no vectors: they are texts, and so is a list of cells
    static Value plain(const Value& saved, Value::Kind wanted); // none if it is nothing of that kind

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
            packet->encode_u16(int64_t(field.size()));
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
            packet->encode_float(field);
        else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec2i>)
            packet->encode_vector(Vec2(field));
        else
            packet->encode_var(Value(field));
    }
    template <class T> bool decode(T& field) {
        if constexpr (HAS_KEEP<T>)
            field.keep(*this);
        else if constexpr (IS_LIST<T> || IS_TABLE<T>) {
            field.clear();
            for (int left = packet->decode_u16(); left > 0 && packet->ok(); --left) {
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
            makesSense &= std::isfinite(field = T(packet->decode_float()));
        else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec2i>) {
            Vec2 at = packet->decode_vector();
            makesSense &= std::isfinite(at.x) && std::isfinite(at.y);
            if (makesSense) field = T(at);
        } else
            field = packet->decode_var().as<T>();
        return makesSense && packet->ok();
    }
    void encodeWhole(int64_t number, size_t width);
    int64_t decodeWhole(size_t width, bool isSigned);

    Dict save;
    PackedByteStream* packet = nullptr;
    Mode mode;
    bool makesSense = true; // what came in the packet
};
