// Gives texts in the player's language by their key: translated("title.quit").
//
// Each language has a table in systems/localization/translations, here localization_de_DE.csv:
//   keys,de_DE
//   title.quit,"Beenden"
// Texts in quotes may have several lines; write a quote inside them twice. The build makes the English table
// from systems/localization/localization.csv.
#pragma once
#include "engine/scene/Program.h"

constexpr std::string_view FIRST_LANGUAGE = "en_US"; // its table has every key

class Translations : public Room {
public:
    Translations();
    // Languages with a table; FIRST_LANGUAGE comes first.
    const std::vector<std::string>& languages() const { return known; }
    const std::string& language() const { return chosen; }
    void setLanguage(std::string_view language); // all labels change at once

    // The table that fits a language best: its own, that of another country, or FIRST_LANGUAGE.
    std::string nearest(std::string_view language) const; // "de_AT" gives "de_DE"
    // The text in the chosen language, else in FIRST_LANGUAGE. Unknown keys are returned unchanged.
    std::string of(std::string_view key);
    // A number with the decimal mark of the chosen language: number("%.1f km", 0.2) gives "0,2 km" in German.
    std::string number(std::string_view pattern, double value) const;

private:
    using Table = std::map<std::string, std::string, std::less<>>;
    const Table& table(const std::string& language);
    std::vector<std::string> known;
    std::string chosen{FIRST_LANGUAGE};
    std::map<std::string, Table> tables; // the tables loaded so far
};

inline Translations& translations() { return Program::current->room<Translations>(); }
inline std::string translated(std::string_view key) { return translations().of(key); }
