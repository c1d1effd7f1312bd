// The implementation of List and Dict.
#include "engine/core/Value.h"
#include <algorithm>
#include <list>

// Dict::get returns a reference to this for a missing key, so it has to live as long as the
// program. constinit makes it ready before any constructor of another static object runs.
static constinit const Value NONE;

// ---- List ----

List::List() : entries(std::make_shared<std::vector<Value>>()) {}
List::List(std::initializer_list<Value> from) : entries(std::make_shared<std::vector<Value>>(from)) {}
// The index isn't checked; it must be below size().
Value& List::operator[](size_t i) { return (*entries)[i]; }
const Value& List::operator[](size_t i) const { return (*entries)[i]; }
size_t List::size() const { return entries->size(); }
void List::push(Value value) { entries->push_back(std::move(value)); }
void List::clear() { entries->clear(); }
bool List::has(const Value& value) const { return std::find(begin(), end(), value) != end(); }
// Removes the first equal entry only: erasing 2 from [2, 3, 2] leaves [3, 2].
bool List::erase(const Value& value) {
    auto found = std::find(begin(), end(), value);
    if (found == end()) return false;
    entries->erase(found);
    return true;
}
// Gives a changeable iterator even for a const List, since const covers the pointer and not the
// entries behind it. A push may invalidate it.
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

// The entries in their order, and a hash table `slots` to find them. Small dictionaries need no table.
struct Dict::Table {
    using Place = std::list<Entry>::iterator;
    // Keeps the hash so that a search compares keys only where hashes agree, and `erase` can tell
    // where an entry wanted to be.
    struct Slot {
        Place entry;
        uint32_t hash = 0;
        bool taken = false;
    };
    static constexpr size_t FEW_ENTRIES = 8;

    // A linked list, because the slots hold iterators and callers hold pointers to values; both
    // must survive when other entries come or go.
    std::list<Entry> entries;
    std::vector<Slot> slots; // size is a power of two, at most half of it used; empty for small dictionaries

    Place find(const Value& key) {
        if (slots.empty())
            return std::find_if(entries.begin(), entries.end(),
                                [&](auto& entry) { return entry.key == key; });
        auto& slot = slots[slotOf(key)];
        return slot.taken ? slot.entry : entries.end();
    }
    // Doesn't look for the key, so call it only after a search has failed.
    Value& add(const Value& key) {
        entries.push_back({key, {}});
        if (entries.size() > FEW_ENTRIES) {
            // Growing from empty, the ninth entry builds bit_ceil(27) = 32 slots, and the
            // seventeenth rebuilds, as 34 > 32, with 64. The new entry is in the list by now, so
            // index() places it along with the others.
            if (entries.size() * 2 > slots.size())
                index();
            else
                place(std::prev(entries.end()));
        }
        return entries.back().value;
    }
    void erase(Place entry) {
        if (!slots.empty()) {
            // Moves later entries into the hole that the erased one leaves, as a search would stop there and
            // miss them.
            size_t hole = slotOf(entry->key), mask = slots.size() - 1;
            for (size_t next = (hole + 1) & mask; slots[next].taken; next = (next + 1) & mask) {
                // How far the entry sits behind the slot it wanted. If that is less than its
                // distance from the hole, it would land ahead of that slot and never be found.
                // With 32 slots, hole 31 and next 1: wanted slot 30 gives 3 against 2, so it
                // moves; wanted slot 0 gives 1, so it stays.
                size_t moved = (next - slots[next].hash) & mask;
                if (moved < ((next - hole) & mask)) continue;
                slots[hole] = slots[next];
                hole = next;
            }
            slots[hole] = {};
        }
        // Comes last, as the search for the hole still reads the key of this entry.
        entries.erase(entry);
    }
    void index() {
        slots.clear();
        if (entries.size() <= FEW_ENTRIES) return;
        slots.resize(std::bit_ceil(entries.size() * 3));
        for (auto entry = entries.begin(); entry != entries.end(); ++entry) place(entry);
    }

private:
    // The slot with this key, or the free slot where it belongs.
    size_t slotOf(const Value& key) const {
        // Must be cut to 32 bits just as in `place`, or stored hashes wouldn't match. Needs a
        // table that isn't empty; the loop ends because free slots remain.
        auto hash = uint32_t(key.hash());
        size_t at = hash & (slots.size() - 1);
        while (slots[at].taken && (slots[at].hash != hash || slots[at].entry->key != key))
            at = (at + 1) & (slots.size() - 1);
        return at;
    }
    // Takes the first free slot without comparing keys, so the key must not be in the table yet.
    void place(Place entry) {
        auto hash = uint32_t(entry->key.hash());
        size_t at = hash & (slots.size() - 1);
        while (slots[at].taken) at = (at + 1) & (slots.size() - 1);
        slots[at] = {entry, hash, true};
    }
};

Dict::Dict() : table(std::make_shared<Table>()) {}
// If a key occurs twice, the last value wins but the entry keeps its first position.
Dict::Dict(std::initializer_list<std::pair<Value, Value>> entries) : Dict() {
    for (auto& [key, value] : entries) set(key, value);
}
// Adds a missing key with an empty value, so even reading through it can grow the dictionary. Use
// `find` or `get` to look only.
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
// Both go together, as the slots hold iterators into the entries.
void Dict::clear() {
    table->entries.clear();
    table->slots.clear();
}
// New keys go to the end and known ones keep their place: {a: 1} merged with {a: 2, b: 3} gives
// {a: 1, b: 3}, or {a: 2, b: 3} with `overwrite`.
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
    // The copied list has entries of its own, so the slots are built anew; copied ones would point
    // into the old list.
    made.table->index();
    return made;
}
Dict Dict::deepCopy() const {
    Dict made = copy();
    for (auto& [key, value] : made) {
        key = key.deepCopy(); // the copy is equal, so the table still finds it
        value = value.deepCopy();
    }
    return made;
}
// Ignores the order: {a: 1, b: 2} equals {b: 2, a: 1}. As keys are unique and the sizes agree,
// looking in one direction is enough.
bool Dict::operator==(const Dict& other) const {
    if (same(other)) return true;
    return size() == other.size() && std::all_of(begin(), end(), [&](const Entry& entry) {
               auto match = other.find(entry.key);
               return match && *match == entry.value;
           });
}
