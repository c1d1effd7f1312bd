/*
 * Converts, compares, hashes and calculates with values whose kind is known only at run time. The
 * getters accept related kinds and otherwise give a default or something empty. Comparison first
 * matches kinds by rank, which lets whole numbers meet reals and Vec2i meet Vec2, and then goes by
 * content. hash follows the same notion of equality, so a change to one needs a matching change to
 * the other. Arithmetic on numbers and vectors goes through reckoned, which picks the kind of the
 * result.
 */
#include "engine/core/Value.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <functional>
#include <random>

namespace {

std::weak_ordering compareReals(double a, double b) {
    // Two NaNs are equivalent here, unlike with the built-in ==, so that any two reals have an
    // order.
    if (std::isnan(a) || std::isnan(b)) return std::isnan(b) <=> std::isnan(a); // NaN comes first
    return a < b   ? std::weak_ordering::less
           : a > b ? std::weak_ordering::greater
                   : std::weak_ordering::equivalent;
}
// Compares without rounding: above 2^53, reals can't tell neighbouring whole numbers apart.
std::weak_ordering compareNumbers(int64_t a, double b) {
    constexpr double LIMIT = 9223372036854775808.0; // 2^63
    if (std::isnan(b) || b < -LIMIT) return std::weak_ordering::greater;
    // 2^63 itself doesn't fit int64_t, hence >=. Both range checks must come before the cast
    // below, which is undefined for reals out of range.
    if (b >= LIMIT) return std::weak_ordering::less;
    if (auto order = a <=> int64_t(b); order != 0) return order;
    // The whole parts are equal, so the fraction decides: 3 against 3.5 compares 0 with 0.5 and is
    // less, -3 against -3.5 compares 0 with -0.5 and is greater.
    return compareReals(0, b - std::trunc(b));
}
std::weak_ordering compareNumbers(const Value& a, const Value& b) {
    if (a.isWhole() && b.isWhole()) return a.whole() <=> b.whole();
    if (a.isWhole()) return compareNumbers(a.whole(), b.real());
    // The arguments are swapped, and comparing 0 with the result turns it round again.
    if (b.isWhole()) return 0 <=> compareNumbers(b.whole(), a.real());
    return compareReals(a.real(), b.real());
}

struct Point {
    double x, y;
};
Point point(const Value& v) {
    if (v.kind() == Value::Kind::Vec2i) return {double(v.cell().x), double(v.cell().y)};
    return {v.vec2().x, v.vec2().y};
}

// Kinds with the same rank are compared by content.
int rank(Value::Kind kind) {
    // Shared ranks make 3 equal to 3.0 and (3, 4) equal to (3.0, 4.0). hash has to give such pairs
    // the same result.
    switch (kind) {
    case Value::Kind::Real: return int(Value::Kind::Whole);
    case Value::Kind::Vec2i: return int(Value::Kind::Vec2);
    default: return int(kind);
    }
}

// Without the secret, a guest could choose keys with equal hashes. The host would take minutes to read a
// dictionary of these.
size_t mixed(uint64_t h) {
    // Drawn once per run, so hashes mustn't be saved or compared between runs.
    static const uint64_t SECRET = std::random_device()();
    h ^= SECRET;
    h = (h ^ (h >> 30)) * 0xbf58476d1ce4e5b9;
    h = (h ^ (h >> 27)) * 0x94d049bb133111eb;
    return h ^ (h >> 31);
}
// The order of the two counts: before the constant is added, 1 and 2 give 33, but 2 and 1 give 63.
size_t joined(size_t a, size_t b) { return mixed(a * 31 + b + 0x9e3779b97f4a7c15); }
size_t hashOf(double real) {
    // The bound keeps the cast in range. By way of int64_t, -0.0 gets the hash of 0, to which it
    // is equal.
    if (std::fabs(real) < 9e18 && real == std::trunc(real)) return mixed(uint64_t(int64_t(real)));
    // NaNs can differ in their bits but count as equal, so they share one hash.
    return std::isnan(real) ? 1 : std::hash<double>()(real);
}

int64_t cut(double real) {
    if (std::isnan(real)) return 0;
    if (real <= double(INT64_MIN)) return INT64_MIN;
    // double(INT64_MAX) rounds up to 2^63, so >= catches the first real that no longer fits.
    return real >= double(INT64_MAX) ? INT64_MAX : int64_t(real);
}

} // namespace

Value::operator bool() const {
    switch (kind()) {
    case Kind::None: return false;
    case Kind::Bool: return std::get<bool>(data);
    case Kind::Whole: return std::get<int64_t>(data) != 0;
    case Kind::Real: return std::get<double>(data) != 0;
    case Kind::Text: return !text().empty();
    case Kind::Vec2: return std::get<Vec2>(data) != Vec2();
    case Kind::Vec2i: return std::get<Vec2i>(data) != Vec2i();
    case Kind::Colour: return true;
    case Kind::List: return !std::get<List>(data).empty();
    case Kind::Dict: return !std::get<Dict>(data).empty();
    case Kind::Bytes: return !bytes().empty();
    }
    return false;
}

int64_t Value::whole(int64_t otherwise) const {
    if (auto whole = std::get_if<int64_t>(&data)) return *whole;
    // Cut towards zero and kept in range: -2.7 gives -2. A text isn't parsed, so "5" gives
    // `otherwise`.
    if (auto real = std::get_if<double>(&data)) return cut(*real);
    if (auto flag = std::get_if<bool>(&data)) return *flag;
    return otherwise;
}
double Value::real(double otherwise) const {
    if (auto real = std::get_if<double>(&data)) return *real;
    if (auto whole = std::get_if<int64_t>(&data)) return double(*whole);
    if (auto flag = std::get_if<bool>(&data)) return *flag;
    return otherwise;
}
const std::string& Value::text() const {
    // Gives the reference something to refer to if this isn't a text. If it is, the reference
    // points into this value and mustn't outlive it.
    static const std::string EMPTY;
    auto text = std::get_if<std::string>(&data);
    return text ? *text : EMPTY;
}

Vec2 Value::vec2() const {
    if (auto v = std::get_if<Vec2>(&data)) return *v;
    if (auto cell = std::get_if<Vec2i>(&data)) return Vec2(*cell);
    // A list of two stands for a vector: [3, 4] gives (3, 4). Lists of other lengths give the
    // default.
    if (auto list = std::get_if<List>(&data); list && list->size() == 2)
        return {(*list)[0].real(), (*list)[1].real()};
    return {};
}
Vec2i Value::cell() const {
    if (auto cell = std::get_if<Vec2i>(&data)) return *cell;
    if (auto v = std::get_if<Vec2>(&data)) return Vec2i(*v);
    if (auto list = std::get_if<List>(&data); list && list->size() == 2)
        return {(*list)[0].as<int>(), (*list)[1].as<int>()};
    return {};
}
Colour Value::colour() const {
    if (auto colour = std::get_if<Colour>(&data)) return *colour;
    if (isText()) return Colour::fromHex(text());
    if (auto list = std::get_if<List>(&data); list && (list->size() == 3 || list->size() == 4))
        return {(*list)[0].real(), (*list)[1].real(), (*list)[2].real(),
                list->size() == 4 ? (*list)[3].real() : 1};
    return {};
}
List Value::list() const {
    auto list = std::get_if<List>(&data);
    return list ? *list : List();
}
Dict Value::dict() const {
    auto dict = std::get_if<Dict>(&data);
    return dict ? *dict : Dict();
}
const Bytes& Value::bytes() const {
    static const Bytes EMPTY;
    auto bytes = std::get_if<std::shared_ptr<const Bytes>>(&data);
    // Needs a stored pointer that isn't null, even for bytes of length 0.
    return bytes ? **bytes : EMPTY;
}

bool Value::operator==(const Value& other) const {
    if (rank(kind()) != rank(other.kind())) return false;
    if (isText()) return text() == other.text();
    // Compare hashes first: comparing nested dictionaries would otherwise take very long.
    if (isDict()) return hash() == other.hash() && std::get<Dict>(data) == std::get<Dict>(other.data);
    // The order below won't do for lists: it compares dictionaries by size alone, so [{"a": 1}]
    // and [{"b": 1}] would come out equal.
    if (isList()) return std::get<List>(data) == std::get<List>(other.data);
    return (*this <=> other) == 0;
}

std::weak_ordering Value::operator<=>(const Value& other) const {
    if (auto order = rank(kind()) <=> rank(other.kind()); order != 0) return order;
    auto inTurn = [](auto& a, auto& b) {
        return std::lexicographical_compare_three_way(a.begin(), a.end(), b.begin(), b.end());
    };
    switch (kind()) {
    case Kind::None: return std::weak_ordering::equivalent;
    case Kind::Bool: return std::get<bool>(data) <=> std::get<bool>(other.data);
    case Kind::Whole:
    case Kind::Real: return compareNumbers(*this, other);
    case Kind::Text: return text() <=> other.text();
    case Kind::Vec2:
    case Kind::Vec2i: {
        Point a = point(*this), b = point(other);
        auto order = compareReals(a.x, b.x);
        return order != 0 ? order : compareReals(a.y, b.y);
    }
    case Kind::Colour: {
        auto &a = std::get<Colour>(data), &b = std::get<Colour>(other.data);
        for (auto part : {&Colour::r, &Colour::g, &Colour::b, &Colour::a})
            if (auto order = compareReals(a.*part, b.*part); order != 0) return order;
        return std::weak_ordering::equivalent;
    }
    case Kind::List: return inTurn(std::get<List>(data), std::get<List>(other.data));
    // Good for sorting only: dictionaries of the same size are equivalent here and may still be
    // unequal by ==.
    case Kind::Dict: return std::get<Dict>(data).size() <=> std::get<Dict>(other.data).size();
    case Kind::Bytes: return inTurn(bytes(), other.bytes());
    }
    return std::weak_ordering::equivalent;
}

size_t Value::hash() const {
    switch (kind()) {
    case Kind::None: return 0;
    case Kind::Bool: return std::get<bool>(data) ? 2 : 3;
    // Converts to double, so a whole number hashes like the real it equals. Above 2^53 neighbours
    // can share a hash, and == then tells them apart.
    case Kind::Whole: return hashOf(std::get<int64_t>(data));
    case Kind::Real: return hashOf(std::get<double>(data));
    case Kind::Text: return std::hash<std::string>()(text());
    case Kind::Vec2:
    case Kind::Vec2i: return joined(hashOf(point(*this).x), hashOf(point(*this).y));
    case Kind::Colour: {
        auto& c = std::get<Colour>(data);
        return joined(joined(hashOf(c.r), hashOf(c.g)), joined(hashOf(c.b), hashOf(c.a)));
    }
    case Kind::List: {
        size_t all = 5;
        for (auto& entry : std::get<List>(data)) all = joined(all, entry.hash());
        return all;
    }
    case Kind::Dict: {
        size_t all = 7; // a sum, so that the order doesn't matter
        // Joining first ties each value to its key, so that swapping the values of two keys
        // changes what is summed.
        for (auto& [key, value] : std::get<Dict>(data)) all += joined(key.hash(), value.hash());
        return all;
    }
    case Kind::Bytes:
        return std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes().data()), bytes().size()});
    }
    return 0;
}

Value Value::deepCopy() const {
    if (auto list = std::get_if<List>(&data)) return list->deepCopy();
    if (auto dict = std::get_if<Dict>(&data)) return dict->deepCopy();
    // The other kinds contain no further values. Bytes are held through a pointer to const, so
    // copies can share them.
    return *this;
}

// ---- arithmetic ----

namespace {

// Calculates with wrap-around at 64 bits, as an overflow of signed numbers is undefined in C++.
Value reckoned(const Value& a, const Value& b, auto whole, auto real) {
    auto isVector = [](const Value& v) {
        return v.kind() == Value::Kind::Vec2 || v.kind() == Value::Kind::Vec2i;
    };
    auto isNumber = [](const Value& v) { return v.isNumber() || v.isBool() || v.isNone(); };
    if (isNumber(a) && isNumber(b)) {
        // One real makes the result real: 1 + 0.5 gives 1.5.
        if (a.isReal() || b.isReal()) return real(a.real(), b.real());
        return int64_t(whole(uint64_t(a.whole()), uint64_t(b.whole())));
    }
    if ((isVector(a) && (isVector(b) || isNumber(b))) || (isNumber(a) && isVector(b))) {
        // A number stands for both parts: (3, 4) * 2 is calculated as (3, 4) * (2, 2) and gives
        // (6, 8).
        auto parts = [&](const Value& v) { return isNumber(v) ? Point{v.real(), v.real()} : point(v); };
        Point p = parts(a), q = parts(b), made{real(p.x, q.x), real(p.y, q.y)};
        // The parts are calculated as doubles even for two Vec2i. The result is a Vec2i only if
        // neither side is real.
        if (a.kind() == Value::Kind::Vec2 || b.kind() == Value::Kind::Vec2 || a.isReal() || b.isReal())
            return Vec2(made.x, made.y);
        return Vec2i(Value(made.x).as<int>(), Value(made.y).as<int>());
    }
    // Operands that don't go together leave the left one unchanged: "a" - 1 gives "a".
    return a;
}

} // namespace

Value operator+(const Value& a, const Value& b) {
    // Lets a sum start from none, whatever is added: none + "a" gives "a".
    if (a.isNone()) return b;
    if (a.isText() && b.isText()) return a.text() + b.text();
    if (a.isList() && b.isList()) {
        List both = a.list().copy();
        for (auto& entry : b.list().copy()) both.push(entry);
        return both;
    }
    return reckoned(a, b, std::plus(), std::plus());
}
Value operator-(const Value& a, const Value& b) { return reckoned(a, b, std::minus(), std::minus()); }
Value operator*(const Value& a, const Value& b) {
    return reckoned(a, b, std::multiplies(), std::multiplies());
}
Value operator/(const Value& a, const Value& b) {
    auto whole = [](uint64_t a, uint64_t b) {
        // Division by zero gives 0, here and for reals below.
        if (b == 0) return uint64_t(0);
        // The bits stand for signed numbers, so they are cast back before dividing: -7 / 2 gives
        // -3. The lowest number divided by -1 would overflow, so -1 negates with wrap-around
        // instead.
        return int64_t(b) == -1 ? 0 - a : uint64_t(int64_t(a) / int64_t(b));
    };
    return reckoned(a, b, whole, [](double a, double b) { return b == 0 ? 0 : a / b; });
}
