/*
 * Rewrites only the fields whose value differs between two archetypes, replacing each one's line
 * in the YAML text or adding it at the end.
 */
#include "tool/MapGeneration/ArchetypeFile.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"

static std::string written(const Value& value) {
    if (value.isNumber()) return decimal(value.real());
    if (value.isBool() || value.isText()) return toPlain(value);
    std::vector<std::string> parts;
    if (value.isList())
        for (auto& part : value.list()) parts.push_back(written(part));
    else
        parts = {decimal(value.vec2().x), decimal(value.vec2().y)};
    return "[" + joined(parts, ", ") + "]";
}

std::string withChanges(std::string text, const MapArchetype& before, const MapArchetype& after) {
    if (!text.empty() && !text.ends_with('\n')) text += '\n';
    for (auto field : MapArchetype::fieldNames()) {
        Value value = after.get(field);
        if (value == before.get(field)) continue;
        std::string name = std::string(field) + ":", line = name + " " + written(value);
        size_t start = text.starts_with(name) ? 0 : text.find("\n" + name);
        if (start == text.npos) {
            text += line + "\n";
            continue;
        }
        if (start > 0) ++start;
        size_t end = text.find('\n', start), comment = text.find(" #", start);
        // Stops at the end of the line or before " #", whichever comes first, so a comment behind
        // the value survives: "water_rate: 2.5 # low" becomes "water_rate: 3.5 # low". A search
        // that finds nothing gives npos, which min() passes over.
        text.replace(start, std::min(end, comment) - start, line);
    }
    return text;
}
