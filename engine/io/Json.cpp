/*
 * Writes a Value as JSON by recursion, and leaves reading to readLiteral with the JSON grammar. A
 * Writer carries the look and the growing text: write chooses the form of each value, and row lays
 * out lists and dictionaries alike, calling back into write one level deeper.
 */
#include "engine/io/Json.h"
#include "engine/core/Text.h"
#include <algorithm>
#include <cmath>

namespace {

// Replaces invalid UTF-8, as other programs would refuse the whole file.
std::string jsonText(std::string_view text) {
    // Pure ASCII is already valid UTF-8, so it skips the way through characters and back.
    bool plain = std::all_of(text.begin(), text.end(), [](char c) { return uint8_t(c) < 0x80; });
    return quoted(plain ? std::string(text) : textOf(characters(text)));
}

struct Writer {
    JsonLook look;
    std::string out;

    void line(int depth) {
        if (look == JsonLook::Indented) out.append("\n").append(size_t(depth), '\t');
    }
    void row(char open, auto entries, char close, int depth, auto write) {
        out += open;
        size_t left = entries.size();
        for (auto& entry : entries) {
            line(depth + 1);
            write(entry);
            // Counts down the entries still to come, as JSON allows no comma after the last one.
            if (--left) out += ',';
        }
        // An empty list or dictionary stays on one line, as [] or {}.
        if (entries.size()) line(depth);
        out += close;
    }

    void write(const Value& value, int depth) {
        // Writing null for a value that is too deep also ends the recursion there.
        if (value.isNone() || isTooDeep(value, depth))
            out += "null";
        else if (value.isList())
            row('[', value.list(), ']', depth, [&](const Value& entry) { write(entry, depth + 1); });
        else if (value.isDict())
            row('{', entries(value.dict()), '}', depth, [&](auto& entry) {
                out.append(jsonText(entry.first)).append(look == JsonLook::Indented ? ": " : ":");
                write(*entry.second, depth + 1);
            });
        else if (value.isBool() || value.isWhole() || (value.isReal() && std::isfinite(value.real())))
            out += toText(value);
        else
            out += jsonText(toPlain(value));
    }
    std::vector<std::pair<std::string, const Value*>> entries(const Dict& dict) {
        std::vector<std::pair<std::string, const Value*>> all;
        // Points to the values instead of copying them, so the dictionary must not change until
        // the row is written.
        for (auto& [key, value] : dict) all.emplace_back(toPlain(key), &value);
        // The sort is stable, so keys that become the same text keep their order from the
        // dictionary.
        if (look == JsonLook::Sorted)
            std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.first < b.first; });
        return all;
    }
};

} // namespace

std::string toJson(const Value& value, JsonLook look) {
    Writer writer{look, {}};
    writer.write(value, 0);
    return std::move(writer.out);
}
Value fromJson(std::string_view text, TextFault* fault) {
    TextFault ignored;
    return readLiteral(text, Grammar::Json, fault ? *fault : ignored);
}
