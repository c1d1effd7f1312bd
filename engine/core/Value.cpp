#include "engine/core/Value.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <functional>

namespace {

constinit const Value NONE;

std::weak_ordering compareReals(double a, double b) {
    if (std::isnan(a) || std::isnan(b)) return std::isnan(b) <=> std::isnan(a); // first, and equal to itself
    return a < b   ? std::weak_ordering::less
           : a > b ? std::weak_ordering::greater
                   : std::weak_ordering::equivalent;
}
// A whole number beyond 2^53 has neighbours that no real can tell apart, so nothing is rounded here.
std::weak_ordering compareNumbers(int64_t a, double b) {
    constexpr double LIMIT = 9223372036854775808.0; // 2^63
    if (std::isnan(b) || b < -LIMIT) return std::weak_ordering::greater;
    if (b >= LIMIT) return std::weak_ordering::less;
    if (auto order = a <=> int64_t(b); order != 0) return order;
    return compareReals(0, b - std::trunc(b));
}
std::weak_ordering compareNumbers(const Value& a, const Value& b) {
    if (a.isWhole() && b.isWhole()) return a.whole() <=> b.whole();
    if (a.isWhole()) return compareNumbers(a.whole(), b.real());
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

// Kinds that compare with one another share a rank.
int rank(Value::Kind kind) {
    switch (kind) {
    case Value::Kind::Real:
        return int(Value::Kind::Whole);
    case Value::Kind::Vec2i:
        return int(Value::Kind::Vec2);
    default:
        return int(kind);
    }
}

size_t mixed(uint64_t h) {
    h = (h ^ (h >> 30)) * 0xbf58476d1ce4e5b9;
    h = (h ^ (h >> 27)) * 0x94d049bb133111eb;
    return h ^ (h >> 31);
}
size_t joined(size_t a, size_t b) { return mixed(a * 31 + b + 0x9e3779b97f4a7c15); }
size_t hashOf(double real) {
    if (std::fabs(real) < 9e18 && real == std::trunc(real)) return mixed(uint64_t(int64_t(real)));
    return std::isnan(real) ? 1 : std::hash<double>()(real);
}

int64_t cut(double real) {
    if (std::isnan(real)) return 0;
    if (real <= double(INT64_MIN)) return INT64_MIN;
    return real >= double(INT64_MAX) ? INT64_MAX : int64_t(real);
}

} // namespace

// ---- List ----

List::List() : entries(std::make_shared<std::vector<Value>>()) {}
List::List(std::initializer_list<Value> from) : entries(std::make_shared<std::vector<Value>>(from)) {}
Value& List::operator[](size_t i) { return (*entries)[i]; }
const Value& List::operator[](size_t i) const { return (*entries)[i]; }
size_t List::size() const { return entries->size(); }
void List::push(Value value) { entries->push_back(std::move(value)); }
void List::clear() { entries->clear(); }
bool List::has(const Value& value) const { return std::find(begin(), end(), value) != end(); }
bool List::erase(const Value& value) {
    auto found = std::find(begin(), end(), value);
    if (found == end()) return false;
    entries->erase(found);
    return true;
}
std::vector<Value>::iterator List::begin() const { return entries->begin(); }
std::vector<Value>::iterator List::end() const { return entries->end(); }
List List::copy() const {
    List made;
    *made.entries = *entries;
    return made;
}
List List::deepCopy() const {
    List made = copy();
    for (auto& entry : made) entry = entry.deepCopy();
    return made;
}
bool List::operator==(const List& other) const { return same(other) || *entries == *other.entries; }

// ---- Dict ----

// The entries stand in order; `slots` finds them by hash. A few are found faster without it.
struct Dict::Table {
    using Place = std::list<Entry>::iterator;
    struct Slot {
        Place entry;
        uint32_t hash = 0;
        bool taken = false;
    };
    static constexpr size_t FEW = 8;

    std::list<Entry> entries;
    std::vector<Slot> slots; // a power of two, at most half taken; none while entries are few

    Place find(const Value& key) {
        if (slots.empty())
            return std::find_if(entries.begin(), entries.end(),
                                [&](auto& entry) { return entry.key == key; });
        auto& slot = slots[slotOf(key)];
        return slot.taken ? slot.entry : entries.end();
    }
    Value& add(const Value& key) {
        entries.push_back({key, {}});
        if (entries.size() > FEW) {
            if (entries.size() * 2 > slots.size())
                index();
            else
                place(std::prev(entries.end()));
        }
        return entries.back().value;
    }
    void erase(Place entry) {
        if (!slots.empty()) {
            // Those that had to move on past the hole close up, or a search would stop there.
            size_t hole = slotOf(entry->key), mask = slots.size() - 1;
            for (size_t next = (hole + 1) & mask; slots[next].taken; next = (next + 1) & mask) {
                size_t moved = (next - slots[next].hash) & mask;
                if (moved < ((next - hole) & mask)) continue;
                slots[hole] = slots[next];
                hole = next;
            }
            slots[hole] = {};
        }
        entries.erase(entry);
    }
    void index() {
        slots.clear();
        if (entries.size() <= FEW) return;
        slots.resize(std::bit_ceil(entries.size() * 3));
        for (auto entry = entries.begin(); entry != entries.end(); ++entry) place(entry);
    }

private:
    // The slot that holds the key, or the free one where it would go.
    size_t slotOf(const Value& key) const {
        auto hash = uint32_t(key.hash());
        size_t at = hash & (slots.size() - 1);
        while (slots[at].taken && (slots[at].hash != hash || slots[at].entry->key != key))
            at = (at + 1) & (slots.size() - 1);
        return at;
    }
    void place(Place entry) {
        auto hash = uint32_t(entry->key.hash());
        size_t at = hash & (slots.size() - 1);
        while (slots[at].taken) at = (at + 1) & (slots.size() - 1);
        slots[at] = {entry, hash, true};
    }
};

Dict::Dict() : table(std::make_shared<Table>()) {}
Dict::Dict(std::initializer_list<std::pair<Value, Value>> entries) : Dict() {
    for (auto& [key, value] : entries) set(key, value);
}
Value& Dict::operator[](const Value& key) {
    auto found = find(key);
    return found ? *found : table->add(key);
}
const Value* Dict::find(const Value& key) const {
    auto entry = table->find(key);
    return entry == end() ? nullptr : &entry->value;
}
Value* Dict::find(const Value& key) { return const_cast<Value*>(std::as_const(*this).find(key)); }
const Value& Dict::get(const Value& key) const {
    auto found = find(key);
    return found ? *found : NONE;
}
std::string Dict::get(const Value& key, const char* otherwise) const {
    auto found = find(key);
    return found ? found->text() : otherwise;
}
void Dict::set(const Value& key, Value value) { (*this)[key] = std::move(value); }
bool Dict::erase(const Value& key) {
    auto entry = table->find(key);
    if (entry == end()) return false;
    table->erase(entry);
    return true;
}
void Dict::clear() {
    table->entries.clear();
    table->slots.clear();
}
void Dict::merge(const Dict& other, bool overwrite) {
    if (same(other)) return;
    for (auto& [key, value] : other)
        if (overwrite || !has(key)) set(key, value);
}
size_t Dict::size() const { return table->entries.size(); }
List Dict::keys() const {
    List all;
    for (auto& entry : *this) all.push(entry.key);
    return all;
}
List Dict::values() const {
    List all;
    for (auto& entry : *this) all.push(entry.value);
    return all;
}
std::list<Dict::Entry>::iterator Dict::begin() const { return table->entries.begin(); }
std::list<Dict::Entry>::iterator Dict::end() const { return table->entries.end(); }
Dict Dict::copy() const {
    Dict made;
    made.table->entries = table->entries;
    made.table->index();
    return made;
}
Dict Dict::deepCopy() const {
    Dict made = copy();
    for (auto& [key, value] : made) {
        key = key.deepCopy(); // equal to the old one, so it is still found
        value = value.deepCopy();
    }
    return made;
}
bool Dict::operator==(const Dict& other) const {
    if (same(other)) return true;
    return size() == other.size() && std::all_of(begin(), end(), [&](const Entry& entry) {
               auto match = other.find(entry.key);
               return match && *match == entry.value;
           });
}

// ---- Value ----

Value::operator bool() const {
    switch (kind()) {
    case Kind::None:
        return false;
    case Kind::Bool:
        return std::get<bool>(data);
    case Kind::Whole:
        return std::get<int64_t>(data) != 0;
    case Kind::Real:
        return std::get<double>(data) != 0;
    case Kind::Text:
        return !text().empty();
    case Kind::Vec2:
        return std::get<Vec2>(data) != Vec2();
    case Kind::Vec2i:
        return std::get<Vec2i>(data) != Vec2i();
    case Kind::Colour:
        return true;
    case Kind::List:
        return !std::get<List>(data).empty();
    case Kind::Dict:
        return !std::get<Dict>(data).empty();
    case Kind::Bytes:
        return !bytes().empty();
    }
    return false;
}

int64_t Value::whole(int64_t otherwise) const {
    if (auto whole = std::get_if<int64_t>(&data)) return *whole;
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
    static const std::string EMPTY;
    auto text = std::get_if<std::string>(&data);
    return text ? *text : EMPTY;
}

Vec2 Value::vec2() const {
    if (auto v = std::get_if<Vec2>(&data)) return *v;
    if (auto cell = std::get_if<Vec2i>(&data)) return Vec2(*cell);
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
    return bytes ? **bytes : EMPTY;
}

bool Value::operator==(const Value& other) const {
    if (rank(kind()) != rank(other.kind())) return false;
    if (isText()) return text() == other.text();
    // Hashes first: to search keys in keys in keys otherwise takes the square of their size.
    if (isDict()) return hash() == other.hash() && std::get<Dict>(data) == std::get<Dict>(other.data);
    if (isList()) return std::get<List>(data) == std::get<List>(other.data);
    return (*this <=> other) == 0;
}

std::weak_ordering Value::operator<=>(const Value& other) const {
    if (auto order = rank(kind()) <=> rank(other.kind()); order != 0) return order;
    auto inTurn = [](auto& a, auto& b) {
        return std::lexicographical_compare_three_way(a.begin(), a.end(), b.begin(), b.end());
    };
    switch (kind()) {
    case Kind::None:
        return std::weak_ordering::equivalent;
    case Kind::Bool:
        return std::get<bool>(data) <=> std::get<bool>(other.data);
    case Kind::Whole:
    case Kind::Real:
        return compareNumbers(*this, other);
    case Kind::Text:
        return text() <=> other.text();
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
    case Kind::List:
        return inTurn(std::get<List>(data), std::get<List>(other.data));
    case Kind::Dict:
        return std::get<Dict>(data).size() <=> std::get<Dict>(other.data).size();
    case Kind::Bytes:
        return inTurn(bytes(), other.bytes());
    }
    return std::weak_ordering::equivalent;
}

size_t Value::hash() const {
    switch (kind()) {
    case Kind::None:
        return 0;
    case Kind::Bool:
        return std::get<bool>(data) ? 2 : 3;
    case Kind::Whole:
        return hashOf(std::get<int64_t>(data));
    case Kind::Real:
        return hashOf(std::get<double>(data));
    case Kind::Text:
        return std::hash<std::string>()(text());
    case Kind::Vec2:
    case Kind::Vec2i:
        return joined(hashOf(point(*this).x), hashOf(point(*this).y));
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
        size_t all = 7; // whatever the order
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
    return *this;
}

// ---- reckoning ----

namespace {

// Whole numbers wrap around at 64 bits instead of being undefined.
Value reckoned(const Value& a, const Value& b, auto whole, auto real) {
    auto isVector = [](const Value& v) {
        return v.kind() == Value::Kind::Vec2 || v.kind() == Value::Kind::Vec2i;
    };
    auto isNumber = [](const Value& v) { return v.isNumber() || v.isBool() || v.isNone(); };
    if (isNumber(a) && isNumber(b)) {
        if (a.isReal() || b.isReal()) return real(a.real(), b.real());
        return int64_t(whole(uint64_t(a.whole()), uint64_t(b.whole())));
    }
    if ((isVector(a) && (isVector(b) || isNumber(b))) || (isNumber(a) && isVector(b))) {
        auto parts = [&](const Value& v) { return isNumber(v) ? Point{v.real(), v.real()} : point(v); };
        Point p = parts(a), q = parts(b), made{real(p.x, q.x), real(p.y, q.y)};
        if (a.kind() == Value::Kind::Vec2 || b.kind() == Value::Kind::Vec2 || a.isReal() || b.isReal())
            return Vec2(made.x, made.y);
        return Vec2i(Value(made.x).as<int>(), Value(made.y).as<int>());
    }
    return a;
}

} // namespace

Value operator+(const Value& a, const Value& b) {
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
        if (b == 0) return uint64_t(0);
        return int64_t(b) == -1 ? 0 - a : uint64_t(int64_t(a) / int64_t(b));
    };
    return reckoned(a, b, whole, [](double a, double b) { return b == 0 ? 0 : a / b; });
}
