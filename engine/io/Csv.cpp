/*
 * Splits CSV text in one pass over its characters, where a quote toggles a state in which commas
 * and line breaks are plain text, and quotes single fields for writing.
 */
#include "engine/io/Csv.h"

std::vector<CsvRecord> readCsv(std::string_view text) {
    std::vector<CsvRecord> all(1, {""});
    bool quoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        char sign = text[i];
        std::string& field = all.back().back();
        if (sign == '"' && quoted && i + 1 < text.size() && text[i + 1] == '"')
            field += text[++i];
        else if (sign == '"')
            quoted = !quoted;
        else if (sign == ',' && !quoted)
            all.back().emplace_back();
        else if (sign == '\n' && !quoted)
            all.push_back({""});
        else if (sign != '\r')
            field += sign;
    }
    // An empty line, or a line break at the very end, leaves a record with one empty field. A line
    // "," has two and stays.
    std::erase(all, CsvRecord{""});
    return all;
}

std::string quotedForCsv(std::string_view field) {
    std::string quoted = "\"";
    for (char sign : field) quoted.append(sign == '"' ? 2 : 1, sign);
    return quoted + '"';
}
