/*
 * Converts YAML to Values with yaml-cpp, and Values to YAML on one line. Reading a text loads it
 * into nodes and passes these to the second fromYaml, whose recursive read does the conversion.
 * Faults travel as YAML exceptions: the text form catches them, while a caller with a node gets
 * them itself.
 */
#include "engine/io/Yaml.h"
#include "engine/io/Json.h"
#include <yaml-cpp/yaml.h>

Value fromYaml(std::string_view text, TextFault* fault) {
    try {
        return fromYaml(YAML::Load(std::string(text)));
    } catch (const YAML::Exception& e) {
        // yaml-cpp counts lines from 0.
        if (fault) *fault = {1, e.mark.line + 1, e.msg};
        return {};
    }
}

// Limits depth and number of values, as YAML aliases can contain themselves.
static Value read(const YAML::Node& node, int depth, size_t& left) {
    constexpr int DEEPEST_LEVEL = 100;
    // `left` is shared by the whole recursion, and each key, value and container uses up one.
    if (depth > DEEPEST_LEVEL || left-- == 0) throw YAML::Exception(node.Mark(), "there is no end to it");
    if (node.IsSequence()) {
        List list;
        for (auto entry : node) list.push(read(entry, depth + 1, left));
        return list;
    }
    if (node.IsMap()) {
        Dict dict;
        for (auto entry : node)
            dict.set(read(entry.first, depth + 1, left), read(entry.second, depth + 1, left));
        return dict;
    }
    // Null and undefined nodes become none.
    if (!node.IsScalar()) return {};
    const std::string& text = node.Scalar();
    if (node.Tag() == "!") return text; // texts in quotes have this tag
    if (text == "true" || text == "false") return text == "true";
    // Only numbers are taken over from fromText; whatever else it can read stays a text here.
    if (auto number = fromText(text); number && number->isNumber()) return *number;
    return text;
}

Value fromYaml(const YAML::Node& node) {
    size_t left = 1'000'000;
    return read(node, 0, left);
}

std::string toYaml(const Value& value) {
    std::string text;
    auto separate = [&] {
        // A size of 1 means that only the opening bracket is there, so no comma is due.
        if (text.size() > 1) text += ", ";
    };
    if (value.isList()) {
        text = "[";
        for (auto& entry : value.list()) separate(), text += toYaml(entry);
        return text + "]";
    }
    // Single values are written as JSON, whose quotes make texts come back as texts.
    if (!value.isDict()) return toJson(value);
    text = "{";
    for (auto& [key, entry] : value.dict()) separate(), text += toYaml(key) + ": " + toYaml(entry);
    return text + "}";
}
