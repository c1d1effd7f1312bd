// A value of any kind, for properties, files, packets and scene fields; other code should use C++ types. A
// copied Value shares its list or dictionary with the original: a change shows in both. deepCopy() gives
// separate ones.
#pragma once
#include "engine/math/Colour.h"
#include "engine/math/Vec2.h"
#include <compare>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

class Value;
using Bytes = std::vector<uint8_t>;

// A copied List shares its entries with the original: a change shows in both. copy() gives separate ones.
class List {
public:
    List();
    List(std::initializer_list<Value> entries);
    template <class T> explicit List(const std::vector<T>& from);

    std::vector<Value>* operator->() { return entries.get(); }
    const std::vector<Value>* operator->() const { return entries.get(); }
    Value& operator[](size_t i);
    const Value& operator[](size_t i) const;
    size_t size() const;
    bool empty() const { return size() == 0; }
    void push(Value value);
    void clear();
    bool has(const Value& value) const;
    bool erase(const Value& value); // erases the first equal entry
    std::vector<Value>::iterator begin() const;
    std::vector<Value>::iterator end() const;

    List copy() const;     // a separate list with the same entries
    List deepCopy() const; // copies the lists and dictionaries inside as well
    bool same(const List& other) const { return entries == other.entries; }
    bool operator==(const List& other) const; // compares the content

private:
    std::shared_ptr<std::vector<Value>> entries;
};

// Keeps the order in which keys were added; an overwritten key keeps its place. Any value can be a key and is
// compared by content, numbers by value: 3 and 3.0 are one key. A reference to an entry lasts until that
// entry is erased, so dict["a"] = dict["b"] is safe. To erase entries in a loop, loop over keys().
class Dict {
public:
    struct Entry;
    struct Table;

    Dict();
    Dict(std::initializer_list<std::pair<Value, Value>> entries);

    Value& operator[](const Value& key); // adds a missing key, with the value none
    const Value* find(const Value& key) const;
    Value* find(const Value& key);
    const Value& get(const Value& key) const; // none if it is missing
    template <class T> T get(const Value& key, T otherwise) const;
    std::string get(const Value& key, const char* otherwise) const;
    bool has(const Value& key) const { return find(key); }
    void set(const Value& key, Value value);
    bool erase(const Value& key);
    void clear();
    void merge(const Dict& other, bool overwrite = false);
    size_t size() const;
    bool empty() const { return size() == 0; }
    List keys() const;
    List values() const;
    std::list<Entry>::iterator begin() const; // for (auto& [key, value] : dict)
    std::list<Entry>::iterator end() const;

    Dict copy() const;
    Dict deepCopy() const;
    bool same(const Dict& other) const { return table == other.table; }
    bool operator==(const Dict& other) const; // compares the content, whatever its order

private:
    std::shared_ptr<Table> table;
};

class Value {
public:
    enum class Kind : uint8_t { None, Bool, Whole, Real, Text, Vec2, Vec2i, Colour, List, Dict, Bytes };

    Value() = default;
    Value(std::same_as<bool> auto b) : data(b) {}
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    Value(T whole) : data(int64_t(whole)) {}
    Value(std::floating_point auto real) : data(double(real)) {}
    template <class E>
        requires std::is_enum_v<E>
    Value(E e) : data(int64_t(e)) {}
    Value(std::string text) : data(std::move(text)) {}
    Value(std::string_view text) : data(std::string(text)) {}
    Value(const char* text) : data(std::string(text)) {}
    Value(Vec2 v) : data(v) {}
    Value(Vec2i v) : data(v) {}
    Value(Colour c) : data(c) {}
    Value(List list) : data(std::move(list)) {}
    Value(Dict dict) : data(std::move(dict)) {}
    Value(Bytes bytes) : data(std::make_shared<const Bytes>(std::move(bytes))) {}
    template <class T> Value(const std::vector<T>& list) : data(List(list)) {}

    Kind kind() const { return Kind(data.index()); }
    bool isNone() const { return kind() == Kind::None; }
    bool isBool() const { return kind() == Kind::Bool; }
    bool isWhole() const { return kind() == Kind::Whole; }
    bool isReal() const { return kind() == Kind::Real; }
    bool isNumber() const { return isWhole() || isReal(); }
    bool isText() const { return kind() == Kind::Text; }
    bool isList() const { return kind() == Kind::List; }
    bool isDict() const { return kind() == Kind::Dict; }
    bool isBytes() const { return kind() == Kind::Bytes; }

    // None, false, 0, "" and what is empty are false; -1 is true.
    explicit operator bool() const;
    // These convert as well as they can and never fail: reals are cut toward zero, a text gives `otherwise`.
    int64_t whole(int64_t otherwise = 0) const;
    double real(double otherwise = 0) const;
    const std::string& text() const; // empty for any other kind; toText(value) writes all kinds
    Vec2 vec2() const;
    Vec2i cell() const;
    Colour colour() const; // also from "#rrggbb"
    List list() const;     // shares its entries, not a copy; empty if it isn't a list
    Dict dict() const;
    const Bytes& bytes() const;

    // Converts to the type of a field or argument. A std::vector is made from a list.
    template <class T> T as() const;

    bool operator==(const Value& other) const; // numbers by value; a text never equals a number
    std::weak_ordering operator<=>(const Value& other) const; // by kind, then content; dictionaries by size
    size_t hash() const;                                      // equal values have equal hashes
    Value deepCopy() const;

private:
    std::variant<std::monostate, bool, int64_t, double, std::string, Vec2, Vec2i, Colour, List, Dict,
                 std::shared_ptr<const Bytes>>
        data;
};

struct Dict::Entry {
    Value key, value;
};

// Two whole numbers give a whole number, also when divided. Texts and lists are joined, vectors combine with
// vectors and numbers, none counts as 0. If two kinds don't combine, the result is `a`.
Value operator+(const Value& a, const Value& b);
Value operator-(const Value& a, const Value& b);
Value operator*(const Value& a, const Value& b);
Value operator/(const Value& a, const Value& b); // a division by 0 gives 0

// ---- templates ----

template <class T> struct IsVector : std::false_type {};
template <class T> struct IsVector<std::vector<T>> : std::true_type {};

template <class T> T Value::as() const {
    if constexpr (std::is_same_v<T, Value>) return *this;
    if constexpr (std::is_same_v<T, bool>) return bool(*this);
    if constexpr (std::is_enum_v<T>) return T(whole());
    if constexpr (std::is_floating_point_v<T>) return T(real());
    if constexpr (std::is_same_v<T, std::string>) return text();
    if constexpr (std::is_same_v<T, Vec2>) return vec2();
    if constexpr (std::is_same_v<T, Vec2i>) return cell();
    if constexpr (std::is_same_v<T, Colour>) return colour();
    if constexpr (std::is_same_v<T, List>) return list();
    if constexpr (std::is_same_v<T, Dict>) return dict();
    if constexpr (std::is_same_v<T, Bytes>) return bytes();
    if constexpr (std::integral<T> && !std::is_same_v<T, bool>) {
        int64_t wide = whole();
        if (std::in_range<T>(wide)) return T(wide);
        return wide < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
    }
    if constexpr (IsVector<T>::value && !std::is_same_v<T, Bytes>) {
        T all;
        for (auto& entry : list()) all.push_back(entry.template as<typename T::value_type>());
        return all;
    }
}

template <class T> List::List(const std::vector<T>& from) : List() {
    for (const auto& entry : from) push(Value(T(entry)));
}
template <class T> T Dict::get(const Value& key, T otherwise) const {
    auto found = find(key);
    return found ? found->template as<T>() : otherwise;
}
