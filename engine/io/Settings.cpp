/*
 * Turns a dictionary of sections into lines of text and back. Values are written in the text form
 * of Value. Reading goes line by line and keeps the current section at hand, into which the
 * entries go.
 */
#include "engine/io/Settings.h"
#include "engine/core/Text.h"

std::string toSettings(const Dict& sections) {
    std::string text;
    for (auto& [section, entries] : sections) {
        if (!text.empty()) text += "\n";
        if (section != "") text += "[" + toPlain(section) + "]\n";
        for (auto& [key, value] : entries.dict()) text += toPlain(key) + "=" + toText(value) + "\n";
    }
    return text;
}

std::optional<Dict> fromSettings(std::string_view text, TextFault* fault) {
    Dict sections, section;
    int number = 0;
    for (auto& whole : split(text, "\n")) {
        ++number;
        std::string line = trimmed(whole);
        // Only the first '=' divides: "a=b=c" has the key "a" and the value "b=c".
        size_t mark = line.find('=');
        if (line.empty() || line[0] == ';' || line[0] == '#') continue;
        if (line[0] == '[' && line.back() == ']') {
            auto& held = sections[line.substr(1, line.size() - 2)];
            // A heading that appears again continues its section instead of emptying it.
            if (held.isNone()) held = Dict();
            // `section` shares its entries with the dictionary held in `sections`, so what is set
            // below arrives there too.
            section = held.dict();
        } else if (mark != line.npos) {
            if (sections.empty()) sections[""] = section;
            std::string value = trimmed(line.substr(mark + 1));
            // A value that can't be read as a literal, such as Kolv without quotes, stays a text.
            section[trimmed(line.substr(0, mark))] =
                value == "null" ? Value() : fromText(value).value_or(value);
        } else {
            if (fault) *fault = {1, number, "neither a section nor an entry"};
            return {};
        }
    }
    return sections;
}
