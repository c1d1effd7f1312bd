/*
 * Reduces translation tables to two columns, key and text, and derives the completion rates from
 * them. fixTables() first renews the English table from the master, as the rates compare each
 * language with it, then converts the tables and counts last. Whatever is written goes through
 * write(), which reports a failure to `tell` and lets the work go on.
 */
#include "tool/tables/Tables.h"
#include "engine/io/Csv.h"
#include "engine/io/Json.h"
#include <map>

namespace {
// TRANSLATIONS has to stay ahead of ENGLISH and RATES, which are built from it.
const std::string MASTER = "localization.csv", TRANSLATIONS = "translations/",
                  ENGLISH = TRANSLATIONS + "localization_en_US.csv",
                  RATES = TRANSLATIONS + "completion_rates.json";
using Texts = std::map<std::string, std::string>;

// Returns "de_DE" for "localization_de_DE.csv".
std::string codeOf(const std::string& file) {
    // This also takes a whole path, provided that the first underscore is the one before the code.
    size_t begin = file.find('_') + 1;
    return file.substr(begin, file.rfind('.') - begin);
}

std::vector<CsvRecord> read(const Folder& folder, const std::string& path) {
    return readCsv(folder.readText(path).value_or(""));
}
// Writes only changed files, so that a second call changes nothing.
void write(const Folder& folder, const std::string& path, const std::string& text, const Tell& tell) {
    if (folder.readText(path) == text) return;
    if (auto fault = folder.writeText(path, text)) tell("can't write " + path + ": " + fault.message());
}

void writeTable(const Folder& folder, const std::string& path, const std::vector<CsvRecord>& records,
                const Tell& tell) {
    // The new head has two fields, by which fixTables() recognizes a finished table. Columns after
    // the text, such as notes, are dropped, and so are records without a text field.
    std::string text = "keys," + codeOf(path) + "\n";
    for (size_t i = 1; i < records.size(); ++i) // without the head of the table
        if (records[i].size() > 1) text += records[i][0] + "," + quotedForCsv(records[i][1]) + "\n";
    write(folder, path, text, tell);
}

Texts textsOf(const std::vector<CsvRecord>& records) {
    Texts texts;
    // If a key occurs twice, emplace keeps its first text.
    for (size_t i = 1; i < records.size(); ++i)
        if (records[i].size() > 1) texts.emplace(records[i][0], records[i][1]);
    return texts;
}

// A text that equals the English one counts as untranslated, as does a missing one. The division
// rounds down: 2 of 3 give 66, so only a complete table reaches 100.
int rateOf(const Texts& texts, const Texts& english) {
    size_t translated = 0;
    for (auto& [key, text] : english) {
        auto own = texts.find(key);
        translated += own != texts.end() && own->second != text;
    }
    return english.empty() ? 0 : int(100 * translated / english.size());
}
} // namespace

void makeEnglish(const Folder& folder, const Tell& tell) {
    writeTable(folder, ENGLISH, read(folder, MASTER), tell);
}

void fixTables(const Folder& folder, const Tell& tell) {
    makeEnglish(folder, tell);
    std::vector<std::string> tables;
    for (auto& file : folder.list(TRANSLATIONS))
        if (file.ends_with(".csv")) tables.push_back(file);

    for (auto& file : tables) {
        auto records = read(folder, TRANSLATIONS + file);
        bool isDone = !records.empty() && records[0].size() == 2;
        tell(isDone ? "not processing " + file + ", seems already processed" : "processing " + file);
        if (!isDone) writeTable(folder, TRANSLATIONS + file, records, tell);
    }
    Dict rates = fromJson(folder.readText(RATES).value_or("{}")).dict();
    Texts english = textsOf(read(folder, ENGLISH));
    // Reads each table again, as the loop above may have rewritten it. `rate` refers into `rates`,
    // so the new number ends up in the file below.
    for (auto& file : tables)
        if (Value& rate = rates[codeOf(file)]; rate.real() >= 0)
            rate = rateOf(textsOf(read(folder, TRANSLATIONS + file)), english);
    write(folder, RATES, toJson(rates), tell);
}
