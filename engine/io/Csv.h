// Reads and writes .csv tables. A field in quotes may contain commas and line breaks; a quote inside it is
// written twice.
#pragma once
#include <string>
#include <string_view>
#include <vector>

using CsvRecord = std::vector<std::string>;
std::vector<CsvRecord> readCsv(std::string_view text); // empty lines are left out
std::string quotedForCsv(std::string_view field);
