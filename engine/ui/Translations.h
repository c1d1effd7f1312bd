// Texts by key in the player's language: translated("title.start").
//
// Each language has a table in systems/localization/translations, here localization_de_DE.csv:
//   keys,de_DE
//   title.start,"Spiel starten"
// A text in quotes may have several lines; a quote inside it is written twice.
#pragma once
#include "engine/scene/Program.h"

constexpr std::string_view FIRST_LANGUAGE = "en_US"; // whose table has every key

class Translations : public Room {
public:
    Translations();
    const std::vector<std::string>& languages() const {
        return known;
    } // that have a table, the first one first
    const std::string& language() const { return chosen; }
    void setLanguage(std::string_view language); // shows on all labels at once

    // The table for what a system calls its language: the same, or another country's, or the first one.
    std::string nearest(std::string_view language) const; // "de_AT" gives "de_DE"
    // In the chosen language, else in the first one. A key that nobody knows comes back unchanged.
    std::string of(std::string_view key);

private:
    using Table = std::map<std::string, std::string, std::less<>>;
    const Table& table(const std::string& language);
    std::vector<std::string> known;
    std::string chosen{FIRST_LANGUAGE};
    std::map<std::string, Table> tables; // those that were needed
};

inline Translations& translations() { return Program::current->room<Translations>(); }
inline std::string translated(std::string_view key) { return translations().of(key); }
