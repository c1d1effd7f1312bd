// Brings the texts that translators send into the form that the game loads, and calculates how complete each
// language is.
//
//   localization.csv                       the master table: key, English text and, if one helps, a note for
//                                          translators
//   translations/localization_en_US.csv    made from the master table by each build
//   translations/localization_de_DE.csv    from translators, as exported or in the game's form
//   translations/completion_rates.json     percent by language; a negative one hides the language and isn't
//                                          recalculated
#pragma once
#include "engine/io/Files.h"
#include <functional>

using Tell = std::function<void(const std::string&)>;
void makeEnglish(const Folder& localization, const Tell& tell); // `tell` only gets errors
void fixTables(const Folder& localization, const Tell& tell);
