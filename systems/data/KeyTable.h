// A table of properties in order of insertion. Keys are stored in lower case, and a search ignores capitals.
// It takes a key in two parts, owner and rest, so that callers don't have to join the two texts.
#pragma once
#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

template <class T> class KeyTable {
public:
    struct Entry {
        std::string key;
        T value{};
        uint64_t hash = 0;
        bool there = true; // false: erased; the entry stays, as there may be pointers to it
    };

    KeyTable() = default;
    KeyTable(KeyTable&&) = default;
    KeyTable& operator=(KeyTable&&) = default;

    T* find(std::string_view front, std::string_view back = {}) const {
        Entry* entry = look(front, back);
        return entry ? &entry->value : nullptr;
    }
    // Finds the entry of a key, or adds one at the end. Its address never changes.
    Entry& at(std::string_view front, std::string_view back = {}) {
        if (Entry* known = look(front, back)) return *known;
        if (entries.size() * 2 >= slots.size()) grow();
        Entry& entry = entries.emplace_back();
        entry.key.reserve(front.size() + back.size());
        for (auto part : {front, back})
            for (char c : part) entry.key.push_back(fold(c));
        entry.hash = hashOf(front, back);
        ++count;
        place(entry);
        return entry;
    }
    void set(std::string_view key, T value) { at(key).value = std::move(value); }
    bool erase(std::string_view key) {
        Entry* entry = look(key, {});
        if (!entry) return false;
        entry->there = false;
        entry->value = T();
        --count;
        return true;
    }
    void clear() {
        entries.clear();
        slots.clear();
        count = 0;
    }
    size_t size() const { return count; }

    // for (auto [key, value] : table) runs in order. Entries may be changed and added meanwhile.
    template <class Table, class Held> struct Walk {
        Table* table;
        size_t at;
        void skip() {
            while (at < table->entries.size() && !table->entries[at].there) ++at;
        }
        Walk& operator++() { return ++at, skip(), *this; }
        std::pair<const std::string&, Held&> operator*() const {
            return {table->entries[at].key, table->entries[at].value};
        }
        bool operator!=(std::nullptr_t) const { return at < table->entries.size(); }
    };
    auto begin() {
        Walk<KeyTable, T> walk{this, 0};
        walk.skip();
        return walk;
    }
    auto begin() const {
        Walk<const KeyTable, const T> walk{this, 0};
        walk.skip();
        return walk;
    }
    std::nullptr_t end() const { return nullptr; }

private:
    static constexpr char fold(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
    static uint64_t hashOf(std::string_view front, std::string_view back) {
        uint64_t hash = 0;
        for (auto part : {front, back})
            for (char c : part)
                hash = hash * 257 + uint8_t(c | 32); // the same hash for capitals and small letters
        hash *= 0x9E3779B97F4A7C15u;
        return hash ^ (hash >> 32);
    }
    static bool matches(std::string_view key, std::string_view front, std::string_view back) {
        if (key.size() != front.size() + back.size()) return false;
        // Most keys are already in lower case, and this check is quick.
        if (key.starts_with(front) && key.ends_with(back)) return true;
        size_t i = 0;
        for (auto part : {front, back})
            for (char c : part)
                if (key[i++] != fold(c)) return false;
        return true;
    }
    Entry* look(std::string_view front, std::string_view back) const {
        if (slots.empty()) return nullptr;
        uint64_t hash = hashOf(front, back);
        for (size_t slot = hash & (slots.size() - 1); Entry* entry = slots[slot];
             slot = (slot + 1) & (slots.size() - 1))
            if (entry->hash == hash && entry->there && matches(entry->key, front, back)) return entry;
        return nullptr;
    }
    void place(Entry& entry) {
        size_t slot = entry.hash & (slots.size() - 1);
        while (slots[slot]) slot = (slot + 1) & (slots.size() - 1);
        slots[slot] = &entry;
    }
    void grow() {
        slots.assign(std::max<size_t>(64, slots.size() * 4), nullptr);
        for (auto& entry : entries)
            if (entry.there) place(entry);
    }

    std::deque<Entry> entries;
    std::vector<Entry*> slots; // entries at the place of their hash; nullptr if free
    size_t count = 0;
};
