// Tables of texts: records of fields between commas. One in quotes may hold commas and line breaks; a quote
// inside it is written twice.
#pragma once
#include <string>
#include <string_view>
#include <vector>

using CsvRecord = std::vector<std::string>;
std::vector<CsvRecord> readCsv(std::string_view text); // empty lines are left out
std::string quotedForCsv(std::string_view field);
