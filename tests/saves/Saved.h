// Reads saved runs from their files, and compares them.
#pragma once
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/io/Json.h"
#include "engine/io/Sealed.h"
#include "systems/data/Upgrade.h"

// Turns sealed save files back into tables and lists where two such tables part. Reading opens and
// parses a file in one go; the comparison walks both tables together and appends one line for each
// differing path to a list that the caller owns, so an empty list that stays empty means agreement
// within the tolerances.
inline constexpr const char* NEWEST = "singleplayer/savegame_0.json";

inline Dict savedRun(const Folder& folder, const std::string& path = NEWEST, std::string_view phrase = "") {
    return fromJson(readSealed(folder, path, phrase).text).dict();
}
// Collects the paths at which two saves differ. Times may differ a little, as clocks go on.
inline void compare(const Value& a, const Value& b, const std::string& path, Ids& different) {
    // Holds for all numbers, not just times: 10 and 10.5 count as equal, 3 and 4 don't.
    constexpr double MOMENT = 0.5;
    // A text that starts like a table is parsed, so that the paths inside it can be named. If
    // parsing fails, it stays a plain text.
    auto open = [](const Value& value) {
        bool isTable = value.isText() && (value.text().starts_with('{') || value.text().starts_with('('));
        return isTable ? fromText(value.text()).value_or(value) : value;
    };
    constexpr double SWAY = 4; // pixels by which things on a line may swing
    Value one = open(a), other = open(b);
    if (one.isDict() && other.isDict()) {
        for (auto& [key, value] : one.dict())
            compare(value, other.dict().get(key), path + "/" + toPlain(key), different);
        // The loop above walks only the keys of a, so keys that b alone has need this second pass.
        for (auto& [key, value] : other.dict())
            if (!one.dict().has(key)) different.push_back(path + "/" + toPlain(key) + " is new");
    } else if (one.isList() && other.isList()) {
        List first = one.list(), second = other.list();
        for (size_t i = 0; i < std::min(first.size(), second.size()); ++i)
            compare(first[i], second[i], path + "/" + std::to_string(i), different);
        // The loop stops at the shorter list. The longer one can't be empty here, so it has a last
        // entry to show.
        if (first.size() != second.size())
            different.push_back(path + formatted(": %s entries -> %s, last ", first.size(), second.size()) +
                                toText((first.size() > second.size() ? first : second)->back()));
    } else if (one.kind() == Value::Kind::Vec2 && other.kind() == Value::Kind::Vec2) {
        if (one.vec2().distanceTo(other.vec2()) > SWAY)
            different.push_back(path + toText(one) + toText(other));
    } else if (one.isNumber() && other.isNumber() ? std::abs(one.real() - other.real()) > MOMENT
                                                  : one != other)
        different.push_back(path + ": " + toText(one).substr(0, 200) + " -> " + toText(other).substr(0, 200));
}
