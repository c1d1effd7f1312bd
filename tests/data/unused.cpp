// Finds scenes, sounds and texts that nothing uses: either they are left over, or something was never
// connected.
#include "content/monster/MonsterKind.h"
#include "engine/core/Text.h"
#include "tests/Game.h"
#include "tests/data/Quotes.h"
#include <regex>
#include <set>

namespace {
using Names = std::set<std::string, std::less<>>;

void eachFile(const Folder& project, std::string_view ending, auto call) {
    namespace fs = std::filesystem;
    for (auto room : {"content", "game", "gui", "stages", "systems"})
        for (auto& entry : fs::recursive_directory_iterator(project.fullPath(room))) {
            std::string path = fs::relative(entry.path(), project.root()).string();
            if (path.ends_with(ending)) call(path, *project.readText(path));
        }
}
void addWords(const std::string& text, const char* pattern, Names& all) {
    const std::regex word(pattern);
    for (std::sregex_iterator at(text.begin(), text.end(), word), end; at != end; ++at)
        all.insert(lowerCase((*at)[0].str()));
}
std::string withoutNumber(std::string name) { // removes the number of "laser3" and "step_2"
    while (!name.empty() && std::isdigit(static_cast<unsigned char>(name.back()))) name.pop_back();
    return name;
}

// True if the code names the scene, also in parts: a folder and "effects/Flash", or a beginning and a number.
bool isNamed(const std::string& scene, const Names& quoted) {
    size_t file = scene.rfind('/') + 1;
    for (size_t length = file + 1; length <= scene.size(); ++length)
        if (quoted.contains(std::string_view(scene).substr(0, length))) return true;
    for (size_t at = 0; at != scene.npos; at = scene.find('/', at + 1))
        for (std::string end : {scene.substr(at), withoutNumber(scene.substr(at))})
            if (quoted.contains(end) || quoted.contains(end.substr(end.starts_with('/')))) return true;
    return false;
}
// True for scenes that are opened without their name in the code: developers open trials and sketches, and
// the game finds panels of the options by their class, places for pets by the Kolv, and modes by their id.
bool isOpenedOtherwise(const std::string& scene) {
    auto folders = split(scene, "/");
    if (scene.starts_with("content/gamemode/") && folders[2] == lowerCase(folders.back())) return true;
    return scene.ends_with("Trial") || scene == "content/stacking/StackingGame" ||
           scene.starts_with("content/map/sketches/") || scene.starts_with("content/pets/PositionsKolv") ||
           (scene.starts_with("systems/options/") && scene.ends_with("Panel"));
}

// True if the code names the text's key, whole or in parts: "loadout.cave." and "iron", or
// "versus.corruption%s".
bool isAskedFor(const std::string& text, const Names& quoted, const Names& words) {
    auto isThere = [&](const std::string& name) { return quoted.contains(name) || words.contains(name); };
    if (isThere(text)) return true;
    for (size_t i = 1; i < text.size(); ++i) {
        std::string head = text.substr(0, i);
        if (!(head.ends_with('.') && quoted.contains(head)) && !quoted.contains(head + "%s")) continue;
        for (size_t end = text.find('.', i);; end = text.find('.', end + 1)) {
            if (isThere(text.substr(i, end == text.npos ? end : end - i))) return true;
            if (end == text.npos) break;
        }
    }
    return false;
}
} // namespace

TEST_CASE("each scene is opened, and each sound played, by something in the game") {
    Folder project = Files::besideProgram("kolv-tests").game;
    Names quoted, paths, words, missing;
    for (auto& quote : quotesOf(project)) quoted.insert(lowerCase(quote.text));
    addWords(*project.readText("upgrades.yaml"), "[\\w-]+(/[\\w-]+)+", paths);
    Names scenes;
    eachFile(project, ".yaml", [&](const std::string& path, const std::string& text) {
        if (path.ends_with(".sounds.yaml")) return;
        addWords(text, "[\\w-]+(/[\\w-]+)+", paths);
        addWords(text, "\\w+", words);
        if (("\n" + text).find("\nclass:") != text.npos || ("\n" + text).find("\nscene:") != text.npos)
            scenes.insert(path.substr(0, path.size() - 5));
    });
    for (auto& scene : scenes)
        if (!paths.contains(lowerCase(scene)) && !isNamed(lowerCase(scene), quoted) &&
            !isOpenedOtherwise(scene))
            missing.insert(scene);

    // BattleAmbience makes the names of its sounds from those of the monsters
    for (auto& kind : MonsterKind::all())
        for (auto ending : {"_loop", "_call"}) words.insert(std::string(kind.breed) + ending);
    const std::regex recipe("(?:^|\n)(\\w+):");
    words.insert(quoted.begin(), quoted.end());
    eachFile(project, ".sounds.yaml", [&](const std::string& path, const std::string& text) {
        for (std::sregex_iterator at(text.begin(), text.end(), recipe), end; at != end; ++at) {
            std::string name = lowerCase((*at)[1].str());
            if (!words.contains(name) && !words.contains(name + "_1") && !words.contains(withoutNumber(name)))
                missing.insert(path + ": " + name);
        }
    });
    // Nothing in the game uses these scenes yet, but mods may.
    const std::vector<std::string> SPARE{"content/kolv/spycam/spy_cam_inventory_popup",
                                         "content/monster/PathProjectile",
                                         "content/monster/breeder/BreederLaunch",
                                         "content/shared/difficulty/DifficultyBadge",
                                         "content/tarrow/tarrow4/tutorial/Tarrow4MarkTutorial",
                                         "stages/loadout/ProceedArea"};
    CHECK(joined(std::vector<std::string>(missing.begin(), missing.end()), "\n") == joined(SPARE, "\n"));
}

TEST_CASE("each text is asked for by something in the game") {
    Folder project = Files::besideProgram("kolv-tests").game;
    Names quoted, words;
    for (auto& quote : quotesOf(project)) quoted.insert(lowerCase(quote.text));
    for (auto file : {"upgrades.yaml", "assignments.yaml", "properties.yaml"})
        addWords(*project.readText(file), "[\\w.-]+", words);
    eachFile(project, ".yaml", [&](const std::string& path, const std::string& text) {
        if (!path.ends_with(".sounds.yaml")) addWords(text, "[\\w.-]+", words);
    });
    std::istringstream lines(*project.readText("systems/localization/localization.csv"));
    const std::regex entry("([a-z][\\w.]*),\".*");
    std::smatch found;
    for (std::string line; std::getline(lines, line);) {
        if (!std::regex_match(line, found, entry)) continue;
        // a key such as "unlock.mapsize.huge" is made from "loadout.mapsize.huge", the name of the locked
        // thing
        std::string text = lowerCase(found[1].str());
        CHECK_MESSAGE((isAskedFor(text, quoted, words) ||
                       isAskedFor(replaced(text, "unlock.", "loadout."), quoted, words)),
                      text);
    }
}
