// Two faults that neither compiler nor linker reports.
#include "tests/Game.h"
#include <filesystem>
#include <regex>
#include <sstream>

namespace {
void eachHeaderLine(auto call) {
    Files files = Files::besideProgram("kolv-tests");
    for (auto room : {"engine", "game", "systems", "stages", "content", "gui", "tool"})
        for (auto& entry : std::filesystem::recursive_directory_iterator(files.game.fullPath(room))) {
            if (entry.path().extension() != ".h") continue;
            std::string path = std::filesystem::relative(entry.path(), files.game.root()).string();
            std::istringstream lines(files.game.readText(path).value_or(""));
            for (std::string line; std::getline(lines, line);) call(path, line);
        }
}
} // namespace

TEST_CASE("no header reaches a library's: each stays in the sources of one room") {
    const std::regex foreign("#include <.*[./].*>");
    eachHeaderLine([&](auto& path, auto& line) {
        if (std::regex_match(line, foreign)) FAIL_CHECK(path << ": " << line);
    });
}

TEST_CASE("no two classes bear one name: the linker would take one for both") {
    const std::regex type("(?:struct|class) ([A-Za-z0-9]+)(?: final)?(?: : [^;]*)? \\{.*");
    std::map<std::string, std::string> homes;
    eachHeaderLine([&](auto& path, auto& line) {
        std::smatch found;
        if (!std::regex_match(line, found, type)) return;
        auto [home, isNew] = homes.emplace(found[1], path);
        if (!isNew) FAIL_CHECK(found[1].str() << " stands in " << home->second << " and in " << path);
    });
    CHECK(homes.contains("Program"));
}
