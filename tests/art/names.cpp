// Compares the pictures and sounds that code names with those that were made. Those that scenes name are
// checked when a scene is loaded.
#include "engine/render/Texture.h"
#include "game/Services.h"
#include "systems/data/Data.h"
#include "tests/Game.h"
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

namespace fs = std::filesystem;

namespace {
std::string textOf(const fs::path& file) {
    // A file that can't be opened gives an empty text, and so no matches.
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}
void eachFile(const fs::path& folder, std::string_view ending, const auto& tell) {
    // Throws if the folder is missing. The paths are relative, so run the tests from the project's
    // root, after build/check/art was made.
    for (auto& file : fs::recursive_directory_iterator(folder))
        if (file.path().string().ends_with(ending)) tell(file.path());
}
void eachMatch(const std::string& text, const char* pattern, const auto& tell) {
    const std::regex sought(pattern);
    // Passes on only the first group, so each pattern needs one. The matches point into `text`,
    // which must live until the loop ends.
    for (std::sregex_iterator found(text.begin(), text.end(), sought), end; found != end; ++found)
        tell((*found)[1].str());
}
} // namespace

TEST_CASE("every animation that the code plays is painted, or defined in a scene") {
    std::set<std::string> known;
    // `known` must be complete before the last loop looks names up in it. The pattern takes the
    // key of each object that begins with "first": from "walk_left": {"first" it takes walk_left.
    eachFile("build/check/art", ".json", [&](auto& file) {
        eachMatch(textOf(file), "\"([A-Za-z0-9_]+)\": \\{\\s*\"first\"",
                  [&](auto name) { known.insert(name); });
    });
    for (auto folder : {"content", "stages", "systems", "gui", "tool", "sandbox"})
        eachFile(folder, ".yaml", [&](auto& file) { // scenes name clips of timelines, and sound players
            eachMatch(textOf(file), "([A-Za-z0-9_]+):", [&](auto name) { known.insert(name); });
        });
    for (auto folder : {"content", "stages", "systems", "gui", "tool", "sandbox"})
        eachFile(folder, ".cpp", [&](auto& file) {
            // The group keeps the closing quote and a plus after it, to tell whole names from
            // beginnings: play("idle") gives idle" and play("walk_" + side) gives walk_" +. Calls
            // that don't start with a literal aren't matched.
            eachMatch(textOf(file),
                      "(?:->|\\.)(?:play|restart|ensure|setAnimation)\\(\"([A-Za-z0-9_]+\"(?: \\+)?)",
                      [&](const std::string& found) {
                          std::string name = found.substr(0, found.find('"'));
                          // for code such as "walk_" + side, only the beginning of the name is compared
                          auto next = known.lower_bound(name);
                          // lower_bound gives the first known name that isn't smaller, and names
                          // with the same beginning follow each other, so one look is enough. If
                          // walk_down is the first such name, "walk_" + side fits, but a plain
                          // "walk" fails as it isn't equal.
                          bool fits = next != known.end() &&
                                      (found.ends_with('+') ? next->starts_with(name) : *next == name);
                          CHECK_MESSAGE(fits, file.string(), ": ", name);
                      });
        });
}

TEST_CASE("every upgrade, monster and choice has its icon") {
    Game game;
    // Data is one of the services, so they must exist before the upgrades are read.
    makeServices(game);
    auto seen = [](const std::string& name) {
        // CHECK goes on after a failure, so one run names all missing icons.
        CHECK_MESSAGE(Texture::exists("content/icons/" + name), name);
    };
    // Upgrades that are hidden or have a text in `shadowing` need no icon of their own.
    for (auto [id, upgrade] : Data->upgrades)
        if (upgrade->more.get("shadowing").text().empty() && !upgrade->more.get("hidden")) seen(id);
    for (auto kind : {"walker", "flyer", "mucker", "rockman"}) seen("monster_" + std::string(kind));
    for (auto id : {"tarrow1",     "tarrow2", "tarrow3",   "tarrow4", "kolv1",     "kolv2",     "kolv3",
                    "kolv4",       "shield",  "repellent", "orchard", "droneyard", "relichunt", "prestige",
                    "assignments", "versus",  "diff0",     "diff1",   "diff2",     "diff3",     "pet0"})
        seen("loadout_" + std::string(id));
}
