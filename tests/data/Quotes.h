// Finds all texts in quotes in the game's code. Tests compare them with the names in the data files: those of
// properties, texts, limits and slots.
#pragma once
#include "engine/io/Files.h"
#include <filesystem>
#include <sstream>
#include <vector>

struct Quote {
    std::string text;
    std::string call; // the call around the text, such as "Data->read"; empty in a table
    std::string file;
};

namespace quotes {
inline std::string callBefore(std::string_view line) {
    int closed = 0;
    for (size_t i = line.size(); i-- > 0;) {
        if (line[i] == ')') ++closed;
        if (line[i] != '(' || closed-- > 0) continue;
        size_t begin = i;
        auto belongs = [](char sign) {
            return std::isalnum(sign) || sign == '_' || sign == '-' || sign == '>';
        };
        while (begin > 0 && belongs(line[begin - 1])) --begin;
        return std::string(line.substr(begin, i - begin));
    }
    return "";
}

inline void readLine(std::string_view line, const std::string& file, std::vector<Quote>& found) {
    for (size_t i = 0; i < line.size(); ++i) {
        if (line.substr(i).starts_with("//")) return;
        if (line.substr(i).starts_with("'\"'")) i += 2;
        if (line[i] != '"') continue;
        size_t end = i + 1;
        while (end < line.size() && line[end] != '"') end += line[end] == '\\' ? 2 : 1;
        if (end >= line.size()) return;
        found.push_back({std::string(line.substr(i + 1, end - i - 1)), callBefore(line.substr(0, i)), file});
        i = end;
    }
}
} // namespace quotes

// Sources that paint pictures are left out, as they only name colours.
inline std::vector<Quote> quotesOf(const Folder& project) {
    namespace fs = std::filesystem;
    std::vector<Quote> found;
    for (auto room : {"game", "systems", "stages", "content", "gui", "tool"})
        for (auto& entry : fs::recursive_directory_iterator(project.fullPath(room))) {
            std::string path = fs::relative(entry.path(), project.root()).string();
            if (!(path.ends_with(".cpp") || path.ends_with(".h")) || path.ends_with("Art.cpp")) continue;
            std::istringstream lines(project.readText(path).value_or(""));
            for (std::string line; std::getline(lines, line);)
                if (!line.starts_with("#include")) quotes::readLine(line, path, found);
        }
    return found;
}
