// Every language must have all texts, and the texts that scenes and code show must exist.
#include "engine/core/Text.h"
#include "tests/Game.h"
#include "tests/data/Quotes.h"
#include <regex>
#include <set>

namespace {
using Lines = std::vector<std::string>;
using Keys = std::set<std::string>;

// Compares the keys of the English and German tables, then looks up the keys that scenes and code
// show among the English ones. keysOf reads a table line by line and notes repeated and empty
// texts on the way, while eachSceneText hands each key found in a scene file to a callback. All
// faults go into one list, so a single failure shows them together.
Keys keysOf(const Folder& project, const std::string& file, Lines& faults) {
    Keys keys;
    std::istringstream lines(*project.readText("systems/localization/" + file));
    // Only lines that begin with a key, a comma and a quotation mark count, which passes over the
    // header and most further lines of a long text.
    const std::regex entry("([a-z][A-Za-z0-9_.]*),\"(.*)");
    std::smatch found;
    for (std::string line; std::getline(lines, line);) {
        if (!std::regex_match(line, found, entry)) continue;
        if (!keys.insert(found[1]).second)
            faults.push_back(file + ": " + found[1].str() + " stands here twice");
        // The second group starts after the opening quotation mark, so a lone mark there means the
        // line was `key,""`.
        if (found[2] == "\"") faults.push_back(file + ": " + found[1].str() + " is empty");
    }
    return keys;
}
std::string headOf(const std::string& key) { return key.substr(0, key.find('.')); }

// Calls `call` for each text that a scene shows, with the text's key, such as `title.newgame`.
void eachSceneText(const Folder& project, auto call) {
    namespace fs = std::filesystem;
    // The value needs at least one dot and must end at a comma, space, bracket or line end; a path
    // with a slash is therefore no match.
    const std::regex field("\\b[A-Za-z]+: \"?([a-z][A-Za-z0-9_]*(?:\\.[A-Za-z0-9_]+)+)\"?(?=[,\\s}\\]]|$)");
    for (auto room : {"stages", "content", "gui", "systems"})
        for (auto& entry : fs::recursive_directory_iterator(project.fullPath(room))) {
            std::string path = fs::relative(entry.path(), project.root()).string();
            if (!path.ends_with(".yaml") || path.ends_with(".sounds.yaml")) continue;
            std::string scene = *project.readText(path);
            for (std::sregex_iterator at(scene.begin(), scene.end(), field), end; at != end; ++at)
                call((*at)[1].str(), path);
        }
}
} // namespace

TEST_CASE("every text is there in every language, once") {
    Folder project = Files::besideProgram("kolv-tests").game;
    Lines faults;
    Keys english = keysOf(project, "localization.csv", faults),
         german = keysOf(project, "translations/localization_de_DE.csv", faults);
    for (auto& key : english)
        if (!german.contains(key)) faults.push_back("no German text: " + key);
    for (auto& key : german)
        if (!english.contains(key)) faults.push_back("no English text: " + key);

    Keys heads;
    // Many dotted strings are no texts. Only those whose first part also begins some English key
    // are held to be one.
    for (auto& key : english) heads.insert(headOf(key));
    auto check = [&](const std::string& key, const std::string& file) {
        if (heads.contains(headOf(key)) && !english.contains(key))
            faults.push_back(file + " shows " + key + ", which is no text");
    };
    eachSceneText(project, check);
    const std::regex key("[a-z][A-Za-z0-9_]*(\\.[A-Za-z0-9_]+)+");
    // These share their first part with texts but are names of other things, such as files.
    const Keys others{"options.changed", "options.screenbrightnesspreview",
                      "options.txt",     "tutorials.txt",
                      "properties.yaml", "upgrades.yaml",
                      "assignment.id",   "assignment.challengemode"};
    // The whole quote must look like a key, so a part such as "loadout.cave." is left alone.
    for (auto& quote : quotesOf(project))
        if (std::regex_match(quote.text, key) && !others.contains(quote.text)) check(quote.text, quote.file);
    CHECK(joined(faults, "\n") == "");
}
