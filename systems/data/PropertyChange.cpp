/*
 * Parses one line of the data files into a key, an operator and a value, and later writes the
 * result to the property store. The constructor takes the line apart; apply reads the present
 * value from Data, combines it through getChangedValue and passes it back to Data. Copies with an
 * owner differ from the original only in key, so the other fields still describe the line as
 * written. PropertyCheck splits a comparison in a similar way, but reads the store anew at each
 * call.
 */
#include "systems/data/PropertyChange.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "systems/Const.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"

Value strToVar(std::string_view text) {
    auto value = fromText(text);
    return value && !value->isNone() ? *value : Value(text);
}

PropertyChange::PropertyChange(std::string_view line) : source(line) {
    if (line.empty()) return;
    auto pieces = split(line, "=");
    std::string name = pieces[0], raw = pieces.size() > 1 ? trimmed(pieces[1]) : "";

    // The operator must stand directly before the "=", as the name isn't trimmed yet:
    // "laser.dps+=10" gives the name "laser.dps+", whose last character is the mark, and the raw
    // value "10".
    char mark = name.empty() ? ' ' : name.back();
    cumulative = mark == '+' || mark == '-';
    multiplicative = mark == '*';
    if (cumulative || multiplicative) name.pop_back();
    key = lowerCase(trimmed(name));
    size_t dot = key.find('.');
    // Without a dot, both parts are the whole key.
    keyClass = key.substr(0, dot);
    keyName = dot == key.npos ? key : key.substr(dot + 1);
    doesRepair = key.find("kolv.baserepair") != key.npos || key.find("kolv.healthfractionrepair") != key.npos;

    // Must come before the test for "/", which would cut a path at its first slash.
    if (raw.starts_with("content/") || raw.starts_with("systems/") ||
        raw.starts_with("stages/")) { // the path of a file
        value = raw;
        hidden = true;
    } else if (raw.find('/') != raw.npos) {
        // "1.5/h" becomes the value 1.5 and is hidden; with another suffix the change stays
        // visible.
        auto parts = split(raw, "/");
        value = strToVar(trimmed(parts[0]));
        hidden = parts[1] == "h";
    } else if (raw.find('[') != raw.npos) {
        std::string inside;
        for (char c : raw)
            if (c != '[' && c != ']') inside += c;
        List list;
        for (auto piece : split(trimmed(inside), ",")) list.push(strToVar(trimmed(piece)));
        value = list;
    } else
        value = strToVar(raw);
    // Stores "-=5" as -5, so getChangedValue only has to add.
    if (mark == '-') value = Value(0) - value;
}

// A missing old value counts as 0: "+=10" then gives 10, and "*=1.5" gives 0.
Value PropertyChange::getChangedValue(const Value& oldValue) const {
    if (cumulative) return (oldValue.isNone() ? Value(0) : oldValue) + value;
    if (multiplicative) return (oldValue.isNone() ? Value(0) : oldValue) * value;
    return value;
}

void PropertyChange::apply(std::string_view prefix) const {
    // A key that the store already has is used without the prefix. Otherwise "laser.dps" with the
    // prefix "team1" becomes "team1.laser.dps".
    std::string target = prefix.empty() || Data->has(key) ? key : std::string(prefix) + "." + key;
    Data->apply(target, cumulative || multiplicative ? getChangedValue(Data->of(target)) : value);
}

PropertyChange PropertyChange::duplicate(std::string_view generalPrefix,
                                         std::string_view instancePrefix) const {
    PropertyChange copy = *this;
    if (keyClass == generalPrefix) copy.key = std::string(instancePrefix) + "." + key;
    return copy;
}
PropertyChange PropertyChange::instanced(std::string_view instanceId) const {
    PropertyChange copy = *this;
    copy.key = std::string(instanceId) + "." + key;
    return copy;
}

Dict PropertyChange::toDict() const { return {{"source", source}, {"key", key}, {"value", value}}; }
PropertyChange PropertyChange::fromDict(const Dict& dict) {
    // Parsing the source restores the flags and the parts of the key; the stored key and value
    // then replace the parsed ones.
    PropertyChange change(dict.get("source").text());
    change.key = dict.get("key", change.key);
    if (auto value = dict.find("value")) change.value = *value;
    return change;
}

// If the line contains several operators, the last one in COMPARISONS counts.
PropertyCheck::PropertyCheck(std::string_view line) {
    if (line.empty())
        Logger->error("line is not a valid property change", "PropertyChange.init", Dict{{"line", line}});
    // An operator contained in a longer one must come before it in COMPARISONS: if ">" came after
    // ">=", "a>=100" would end up expecting "=100".
    for (auto& [sign, operation] : Const::COMPARISONS) {
        size_t at = line.find(sign);
        if (at == line.npos) continue;
        propertyKey = lowerCase(trimmed(line.substr(0, at)));
        std::string expected = split(line, sign)[1];
        auto value = fromText(expected);
        expectedValue = value && !value->isNone() ? *value : Value(trimmed(expected));
        comparison = operation;
    }
}

bool PropertyCheck::fulfilled(std::string_view prefix) const {
    if (!comparison) return false;
    std::string key = prefix.empty() ? propertyKey : std::string(prefix) + "." + propertyKey;
    // A missing property never fulfils a check, whatever the comparison is.
    return Data->has(key) && comparison(Data->of(key), expectedValue);
}
