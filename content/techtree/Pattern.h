// Puts the text of a property together with its value.
#pragma once
#include "engine/core/Value.h"
#include "engine/ui/Translations.h"
#include <cmath>

// A text such as "Lasts {s.value}": "Lasts" with a value in the unit "s".
struct Pattern {
    std::string text, behind, unit; // behind: what follows the closing brace without a space
    bool hasValue = false, isPercent = false;

    explicit Pattern(const std::string& pattern) : text(pattern) {
        size_t open = pattern.find('{'), close = pattern.rfind('}');
        if (open == pattern.npos || close == pattern.npos || close < open) return;
        hasValue = true;
        size_t end = std::min(pattern.find_first_of(" \t\n", close), pattern.size());
        std::string place = pattern.substr(open, end - open);
        behind = pattern.substr(close + 1, end - close - 1);
        isPercent = place.find(".percent") != place.npos;
        size_t dot = place.find('.');
        if (dot != place.npos && dot >= 2) unit = place.substr(1, dot - 1);
        if (isPercent) unit = "%";

        text = pattern.substr(0, open) + pattern.substr(end);
        for (size_t twice; (twice = text.find("  ")) != text.npos;) text.erase(twice, 1);
        while (text.ends_with(' ')) text.pop_back();
        while (text.starts_with(' ')) text.erase(0, 1);
    }
    std::string show(const Value& value) const {
        if (!value.isNumber()) return value.text() + behind;
        bool isWhole = value.real() == std::floor(value.real());
        return translations().number(isWhole ? "%d" : "%0.2f", value.real()) + behind;
    }
    std::string whole(const Value& value) const { // in one line: "Lasts: 5s"
        return hasValue ? text + ": " + show(scaled(value)) + unit : text;
    }
    Value scaled(const Value& value) const { // rounded, as 0.29 is a little less than 29 % in binary
        constexpr double ROUNDING_ERROR = 1e-6;
        return isPercent && value.isNumber() ? Value(std::trunc(value.real() * 100 + ROUNDING_ERROR)) : value;
    }
};
