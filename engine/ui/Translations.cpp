/*
 * Finds the languages that have a table, then answers each key from the chosen language's table or
 * else from that of FIRST_LANGUAGE. Tables are read at first use and kept in `tables`. Choosing a
 * language only stores its name and notifies the fonts; `nearest` picks a name that has a table,
 * while `setLanguage` doesn't check for one.
 */
#include "engine/ui/Translations.h"
#include "engine/core/Text.h"
#include "engine/io/Csv.h"
#include "engine/ui/Fonts.h"
#include <algorithm>
#include <unicode/dcfmtsym.h>

namespace {
const std::string FOLDER = "systems/localization/translations", PREFIX = "localization_", ENDING = ".csv";
} // namespace

Translations::Translations() {
    // "localization_de_DE.csv" gives "de_DE".
    for (auto& name : Program::current->settings.files.game.list(FOLDER))
        if (name.starts_with(PREFIX) && name.ends_with(ENDING))
            known.push_back(name.substr(PREFIX.size(), name.size() - PREFIX.size() - ENDING.size()));
    std::ranges::stable_partition(known, [](auto& language) { return language == FIRST_LANGUAGE; });
}

void Translations::setLanguage(std::string_view language) {
    if (chosen == language) return;
    chosen = language;
    fonts().noteChange();
}

std::string Translations::nearest(std::string_view language) const {
    std::string_view same = language.substr(0, language.find('_'));
    std::string found(FIRST_LANGUAGE);
    for (auto& each : known) {
        if (each == language) return each;
        // Keeps the first table of the same language, but the loop goes on, since an exact match
        // may still follow.
        if (found == FIRST_LANGUAGE && each.substr(0, each.find('_')) == same) found = each;
    }
    return found;
}

const Translations::Table& Translations::table(const std::string& language) {
    auto [found, isNew] = tables.try_emplace(language);
    if (!isNew) return found->second;
    auto text = Program::current->settings.files.game.readText(FOLDER + "/" + PREFIX + language + ENDING);
    // The empty table stays in `tables`, so a missing file isn't tried again.
    if (!text) return found->second;
    // If a key is repeated, its first record wins.
    for (auto& record : readCsv(*text))
        if (record.size() > 1) found->second.emplace(std::move(record[0]), std::move(record[1]));
    return found->second;
}

std::string Translations::of(std::string_view key) {
    for (auto& language : {chosen, std::string(FIRST_LANGUAGE)}) {
        auto& texts = table(language);
        if (auto found = texts.find(key); found != texts.end()) return found->second;
    }
    return std::string(key);
}

std::string Translations::number(std::string_view pattern, double value) const {
    UErrorCode status = U_ZERO_ERROR; // if it changes, the mark is a point
    std::string mark;
    icu::DecimalFormatSymbols(chosen.c_str(), status)
        .getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol)
        .toUTF8String(mark);
    return replaced(formatted(pattern, value), ".", mark);
}
