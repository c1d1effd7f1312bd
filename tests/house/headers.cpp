// Faults in the sources that neither the compiler nor the linker reports.
#include "tests/Game.h"
#include <filesystem>
#include <regex>
#include <set>
#include <sstream>

namespace {
// These tests read the project's own sources as text and look for faults with regular expressions.
// One function walks through the folders of the game and hands each line, with its path from the
// game's root, to the check of a test. The checks see one line at a time and must match it as a
// whole, so each pattern describes a complete line. Tests that look for duplicates remember in a
// map where they first met a name.
void eachLine(std::string_view ending, auto call) {
    Files files = Files::besideProgram("kolv-tests");
    for (auto room : {"engine", "game", "systems", "stages", "content", "gui", "tool", "sandbox"})
        for (auto& entry : std::filesystem::recursive_directory_iterator(files.game.fullPath(room))) {
            if (entry.path().extension() != ending) continue;
            std::string path = std::filesystem::relative(entry.path(), files.game.root()).string();
            std::istringstream lines(files.game.readText(path).value_or(""));
            for (std::string line; std::getline(lines, line);) call(path, line);
        }
}
} // namespace

TEST_CASE("no source includes a header from a folder above its own") {
    // The first group is the whole path and the second its room. For engine/audio/Mixer.h the room
    // is engine/audio, as the longer form is tried first, and for game/Level.h it is game.
    const std::regex include("#include \"((engine/\\w+|\\w+)/.*)\""), room("(engine/\\w+|\\w+)/.*");
    // A room may include its own floor and those below it, so systems, game and gui, all on 6, may
    // include each other. A new room needs an entry here, because looking up the floor of an
    // unlisted one throws.
    const std::map<std::string, int> floors{{"engine/math", 0},  {"engine/core", 1},    {"engine/io", 2},
                                            {"engine/scene", 3}, {"engine/physics", 4}, {"engine/render", 4},
                                            {"engine/input", 4}, {"engine/audio", 4},   {"engine/net", 4},
                                            {"engine/ui", 5},    {"systems", 6},        {"game", 6},
                                            {"gui", 6},          {"content", 7},        {"stages", 8},
                                            {"tool", 8},         {"sandbox", 8}};
    // Every run has a Tarrow, a Kolv and a map, so `game` may include these headers.
    const std::set<std::string> known{"content/tarrow/Tarrow.h", "content/kolv/Kolv.h", "content/map/Map.h"};
    auto check = [&](const std::string& path, const std::string& line) {
        std::smatch found, own;
        // Lines that include nothing, and headers from rooms without a floor, are passed over.
        if (!std::regex_match(line, found, include) || !floors.contains(found[2])) return;
        std::regex_match(path, own, room);
        bool isKnown = path.starts_with("game/") && known.contains(found[1]);
        if (floors.at(found[2]) > floors.at(own[1]) && !isKnown) FAIL_CHECK(path << " includes " << found[1]);
    };
    eachLine(".h", check);
    eachLine(".cpp", check);
}

TEST_CASE("common code includes no header of a particular gadget, monster or Tarrow") {
    // Matches paths inside the folder of one particular thing, such as
    // content/monster/driller/Driller.h. A header directly in the shared folder, such as
    // content/monster/MonsterKind.h, doesn't match, and neither do the folders waves and ambience.
    const std::regex include("#include \"(.*)\""),
        kind("content/((gadgets|weapons|supplements|caves|gamemode|map/chamber|monster)/(?!waves/|ambience/"
             ")[^/]+/"
             "|(tarrow/tarrow|kolv/kolv|worlds/world)\\d+/).*");
    auto check = [&](const std::string& path, const std::string& line) {
        std::smatch found;
        // A file in a particular thing's own folder isn't common, so it may include its own
        // headers and those of others.
        bool isCommon = !path.starts_with("stages/") && !path.starts_with("tool/") &&
                        !path.starts_with("sandbox/") && !std::regex_match(path, kind);
        if (isCommon && std::regex_match(line, found, include) && std::regex_match(found[1].str(), kind))
            FAIL_CHECK(path << " includes " << found[1]);
    };
    eachLine(".h", check);
    eachLine(".cpp", check);
}

TEST_CASE("common code asks for no particular game mode, but for a field of its record") {
    // Finds a modeId that is compared with a constant or a text in quotes. A comparison with
    // another variable names no mode and passes.
    const std::regex question(".*modeId [!=]= (Const::MODE_|\").*");
    auto check = [&](const std::string& path, const std::string& line) {
        bool isCommon = !path.starts_with("content/gamemode/") && !path.starts_with("stages/");
        if (isCommon && std::regex_match(line, question)) FAIL_CHECK(path << ": " << line);
    };
    eachLine(".h", check);
    eachLine(".cpp", check);
}

TEST_CASE("no header includes a library's header, so that each library stays in one room's sources") {
    // Headers of the standard library, such as vector or cmath, have neither a dot nor a slash in
    // their names, which tells them from the others.
    const std::regex foreign("#include <.*[./].*>");
    eachLine(".h", [&](auto& path, auto& line) {
        if (std::regex_match(line, foreign)) FAIL_CHECK(path << ": " << line);
    });
}

TEST_CASE("no two classes have the same name, as the linker would take one for both") {
    // The line must begin with struct or class and open a brace. Forward declarations and indented
    // nested types therefore don't count.
    const std::regex type("(?:struct|class) ([A-Za-z0-9]+)(?: final)?(?: : [^;]*)? \\{.*");
    std::map<std::string, std::string> homes;
    eachLine(".h", [&](auto& path, auto& line) {
        std::smatch found;
        if (!std::regex_match(line, found, type)) return;
        // When the name is already there, emplace keeps the first path, so the message can name
        // both places.
        auto [home, isNew] = homes.emplace(found[1], path);
        if (!isNew) FAIL_CHECK(found[1].str() << " stands in " << home->second << " and in " << path);
    });
    // If the pattern or the walk through the folders stopped finding anything, the loop would
    // report no fault. A class that must be there proves that it still works.
    CHECK(homes.contains("Program"));
}

TEST_CASE("no two headers declare the same function, as the linker would take one for both") {
    // A return type must stand at the very start of the line, so indented methods of classes don't
    // match.
    const std::regex function("(?:[\\w:<>,&*]+ )+[&*]?(\\w+)\\(([^()]*)\\)(?:;| \\{| =).*"),
        name(" ?\\w+( = [^,]*)?(?=,|$)"); // the name of a parameter
    std::map<std::string, std::string> homes;
    std::string inNamespace;
    eachLine(".h", [&](auto& path, auto& line) {
        std::smatch found;
        // A function in a namespace has another full name, so the rest of such a header is
        // skipped. The path is remembered instead of a flag, so the next header starts afresh.
        if (line.starts_with("namespace")) inNamespace = path;
        if (path == inNamespace || !std::regex_match(line, found, function)) return;
        // Overloads may share a name, so the types of the parameters belong to the key. Their
        // names and default values are cut out: "int count, double time = 1" becomes "int,
        // double".
        std::string form = found[1].str() + "(" + std::regex_replace(found[2].str(), name, "") + ")";
        auto [home, isNew] = homes.emplace(form, path);
        // The same form twice in one header is allowed, as a function may be declared first and
        // defined further down.
        if (!isNew && home->second != path)
            FAIL_CHECK(form << " stands in " << home->second << " and in " << path);
    });
    CHECK(homes.size() > 100);
}
