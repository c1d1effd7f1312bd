/*
 * Finds the mods in the player's folder, checks their files, keeps the profiles, and at the start
 * puts the active mods over the game's files. The mods must be found before the profiles are read,
 * as choosing a profile gives each mod an entry in it. `over` merges the files in memory, lays
 * them out in new folders and returns Files that lead there. A marker is written before that and
 * removed by reachedTitle; a later start that still finds it switches the mods off.
 */
#include "systems/modding/Mods.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/io/Yaml.h"
#include "engine/render/Pixels.h"
#include "systems/modding/ModScenes.h"
#include <algorithm>
#include <csignal>
#include <filesystem>
#include <set>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
constexpr size_t LARGEST_MOD_BYTES = 64 << 20; // unpacked
constexpr const char *MANIFEST = "manifest.json", *PROFILES = "mods/.profiles.json",
                     *STARTING = "mods/.starting", *SWITCHED_OFF = "mods/.off";
// At the start, the game's files and those of mods are put together in new folders. Their names begin like
// this; the process id follows.
constexpr std::string_view GAME_FOLDER_PREFIX = ".game-", MADE_FOLDER_PREFIX = ".made-";
constexpr std::string_view TRANSLATIONS_FOLDER = "systems/localization/translations/";

std::string textOf(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
Bytes bytesOf(const std::string& text) { return {text.begin(), text.end()}; }
std::vector<std::string> textsIn(const Value& list) {
    std::vector<std::string> texts;
    for (auto& entry : list.list()) texts.push_back(entry.text());
    return texts;
}
// Demands the form "author-name" with up to 64 letters, digits, dashes and underscores. The search
// for the dash skips the first character, and something must follow the dash: "a-b" passes, "ab-"
// and "-ab" don't. An empty id fails too, as size() - 1 wraps round to npos, which isn't less than
// itself.
bool isId(const std::string& id) {
    bool plain = std::ranges::all_of(id, [](char c) { return isalnum(uint8_t(c)) || c == '-' || c == '_'; });
    return plain && id.size() <= 64 && id.find('-', 1) < id.size() - 1;
}

// ---- checking files of mods ----

enum class Kind : uint8_t { Manifest, Picture, Sound, Scene, Rules, Texts, Other };
// Goes by the path alone, and upper case counts: "content/a.PNG" is Other. Rules are only found at
// the top of the mod, not in folders.
Kind kindOf(const std::string& path) {
    if (path == MANIFEST) return Kind::Manifest;
    for (auto rules : {"properties.yaml", "upgrades.yaml", "assignments.yaml"})
        if (path == rules) return Kind::Rules;
    if (path.starts_with(TRANSLATIONS_FOLDER) && path.ends_with(".csv")) return Kind::Texts;
    bool ofGame = path.starts_with("content/") || path.starts_with("stages/") || path.starts_with("gui/") ||
                  path.starts_with("systems/");
    if (path.starts_with("sound/") && path.ends_with(".ogg")) return Kind::Sound;
    if (ofGame && (path.ends_with(".png") || path.ends_with(".json"))) return Kind::Picture;
    return ofGame && path.ends_with(".yaml") ? Kind::Scene : Kind::Other;
}

// True if the text has the form of a data file: named blocks with fields.
bool areRules(const std::string& text) {
    // "Sword:" and an indented "damage: 3" or "- 3" pass. "Sword: 3" at the start of a line
    // doesn't, as a block's name has to end the line.
    return std::ranges::all_of(split(text, "\n"), [](const std::string& line) {
        std::string inside = trimmed(line);
        if (inside.empty()) return true;
        return line[0] == ' ' ? inside.starts_with("-") || inside.find(':') != inside.npos
                              : inside.ends_with(':') && inside.size() > 1;
    });
}
bool isWhole(Kind kind, const std::string& path, const Bytes& bytes) {
    std::string text = textOf(bytes);
    TextFault fault;
    switch (kind) {
    case Kind::Rules: return text.find('\0') == text.npos && areRules(text);
    // An odd number of quotes means that one stays open. It would swallow the rows after it, and
    // `over` puts the game's own rows there.
    case Kind::Texts: return text.starts_with("keys,") && std::ranges::count(text, '"') % 2 == 0;
    case Kind::Scene: return !fromYaml(text, &fault).isNone();
    // Only the first bytes are looked at; the sound isn't decoded.
    case Kind::Sound: return text.starts_with("OggS");
    case Kind::Picture: return path.ends_with(".png") ? isWholePng(bytes) : !fromJson(text, &fault).isNone();
    default: return true;
    }
}

// ---- replacing the game's files ----

bool isRunning(const std::string& process) {
    // Signal 0 sends nothing and only asks whether the process exists. The own id counts as not
    // running: what already bears it was left by an earlier process that had the same number.
    auto id = wholeOf(process);
    return id && *id > 0 && *id != getpid() && ::kill(pid_t(*id), 0) == 0;
}
// Deletes the folders that earlier starts have put together, except those of other running games.
void clearLaid(const Folder& player) {
    FileError error;
    // Collected first, so that the folder doesn't change while it is being listed.
    std::vector<fs::path> over;
    for (fs::directory_iterator entry(player.fullPath(Mods::FOLDER), error), end; !error && entry != end;
         entry.increment(error))
        for (auto start : {GAME_FOLDER_PREFIX, MADE_FOLDER_PREFIX})
            if (std::string name = entry->path().filename().string();
                name.starts_with(start) && !isRunning(name.substr(start.size())))
                over.push_back(entry->path());
    // Deletes links without following them, so the game's files behind them stay.
    for (auto& path : over) fs::remove_all(path, error);
}

using Laid = std::map<std::string, Bytes>;

// Where a mod's scene doesn't fit, the game keeps its own, and the mod gets a warning.
void changeScenes(ModScenes& scenes, const Archive& archive, Mod& mod) {
    std::vector<std::string> left;
    for (auto& [path, bytes] : archive.files)
        if (kindOf(path) == Kind::Scene) left.push_back(path);
    auto isChanged = [&](auto& path) { return scenes.change(path, textOf(archive.files.at(path))); };
    // A scene may use a new scene that comes later in the list. So those that failed are tried again, until
    // none of them succeeds.
    while (std::erase_if(left, isChanged) > 0) {
    }
    for (auto& path : left) mod.warnings.push_back({"modding.warning.scene", path});
}

// Makes a folder that looks like `below`, but contains `files` in place of those with the same path. All
// others are links. Gives nothing if the player's folder is full or read-only.
std::optional<Folder> lay(const Folder& below, const Folder& player, const std::string& name,
                          const Laid& files) {
    fs::path base = below.root(), top = player.fullPath(name);
    FileError error;
    // To replace "content/a/b.png", the top folder, "content" and "content/a" are made as real
    // folders. Everything beside them becomes a link, so an untouched folder takes just one,
    // whatever it contains.
    std::set<fs::path> opened{""}; // folders with a replaced file at any depth: these can't be links
    for (auto& [path, bytes] : files)
        for (fs::path folder = fs::path(path).parent_path(); !folder.empty(); folder = folder.parent_path())
            opened.insert(folder);
    for (auto& folder : opened) {
        if (fs::create_directories(top / folder, error); error) return {};
        // A folder that only the mod has can't be listed in `base`. The loop then doesn't run, and
        // the folder stays empty until the files are written.
        for (fs::directory_iterator entry(base / folder, error), end; !error && entry != end;
             entry.increment(error)) {
            fs::path path = folder / entry->path().filename();
            // Replaced files get no link, as writing to it could reach the game's own file.
            if (!opened.contains(path) && !files.contains(path.string()))
                if (fs::create_symlink(entry->path(), top / path, error); error) return {};
        }
    }
    for (auto& [path, bytes] : files)
        if (player.writeBytes((fs::path(name) / path).string(), bytes)) return {};
    return Folder(top.string(), true);
}
} // namespace

// ---- finding mods ----

namespace {
constexpr const char* DUPLICATE_ID = "modding.error.twice";
// Whether another mod has the same id. That mod may disappear, so this one is read again each time.
bool isTwin(const Mod& mod) {
    return std::ranges::any_of(mod.errors, [](auto& error) { return error.key == DUPLICATE_ID; });
}
// A text that changes when a file of the mod is written, added or deleted.
std::string stampOf(const std::string& path) {
    size_t count = 0, bytes = 0;
    fs::file_time_type newest = fs::file_time_type::min();
    auto add = [&](const fs::path& file) {
        FileError error;
        auto written = fs::last_write_time(file, error);
        if (!error) newest = std::max(newest, written);
        size_t size = fs::is_regular_file(file, error) ? fs::file_size(file, error) : 0;
        ++count, bytes += error ? 0 : size;
    };
    add(path);
    FileError error;
    for (fs::recursive_directory_iterator entry(path, error), end; !error && entry != end;
         entry.increment(error))
        add(entry->path());
    return formatted("%s files, %s bytes, %s", count, bytes, newest.time_since_epoch().count());
}
} // namespace

Mods::Mods(Folder player, const std::vector<Mod>& known) : player(std::move(player)) {
    this->player.makeFolder(FOLDER);
    for (auto& name : this->player.list(FOLDER)) {
        std::string path = std::string(FOLDER) + "/" + name;
        if (!this->player.isFolder(path) && !name.ends_with(".zip")) continue;
        std::string full = this->player.fullPath(path), stamp = stampOf(full);
        // Unpacking is slow, so a mod with the same path and stamp is taken over from the known
        // ones.
        auto same = std::ranges::find_if(
            known, [&](const Mod& mod) { return mod.path == full && mod.stamp == stamp && !isTwin(mod); });
        Mod mod = same == known.end() ? read(full) : *same;
        mod.stamp = stamp;
        // The later of two mods gets an error and an id of its own, as profiles and `find` go by
        // the id: a second "me-cat" in "new.zip" becomes "me-cat-new.zip". The error is added
        // first, to name the id that both share.
        if (find(mod.id)) mod.errors.push_back({DUPLICATE_ID, mod.id}), mod.id += "-" + name;
        all.push_back(std::move(mod));
    }
    readProfiles();
}
// The pointer leads into `all`, so it is valid only until `all` changes.
const Mod* Mods::find(std::string_view id) const {
    auto found = std::ranges::find(all, id, &Mod::id);
    return found == all.end() ? nullptr : &*found;
}

Mod Mods::read(const std::string& path) {
    Mod mod;
    mod.path = path;
    // Until the manifest is read, the file's name serves as id and name: "cat.zip" is listed as
    // "cat", even if it can't be read.
    mod.id = mod.name = fs::path(path).stem().string();
    auto archive = Archive::read(path, LARGEST_MOD_BYTES);
    // The fault's number is the index, so the order must match that of Archive::Fault.
    constexpr const char* FAULTS[] = {"", "modding.error.unreadable", "modding.error.leadsout",
                                      "modding.error.link", "modding.error.toolarge"};
    if (archive.fault != Archive::Fault::None) {
        mod.errors.push_back({FAULTS[size_t(archive.fault)], archive.where});
        return mod;
    }
    auto manifest = archive.files.find(MANIFEST);
    // Without a manifest the Dict is empty, and so is the id, which isId refuses below.
    Dict told = manifest == archive.files.end() ? Dict() : fromJson(textOf(manifest->second)).dict();
    if (!isId(told.get("id").text())) {
        mod.errors.push_back({"modding.error.manifest", MANIFEST});
        return mod;
    }
    mod.id = told.get("id").text();
    mod.name = told.get("name", mod.id.c_str());
    mod.version = told.get("version").text();
    mod.description = told.get("description").text();
    mod.authors = textsIn(told.get("authors"));
    mod.gameVersions = textsIn(told.get("game_versions"));
    for (auto& [name, bytes] : archive.files) {
        Kind kind = kindOf(name);
        // An unknown file is only a warning, and the mod can still be used. A damaged one is an
        // error and keeps the whole mod off. The loop goes on after either, so that the player
        // sees all of them at once.
        if (kind == Kind::Other)
            mod.warnings.push_back({"modding.warning.ignored", name});
        else if (!isWhole(kind, name, bytes))
            mod.errors.push_back({"modding.error.damaged", name});
    }
    return mod;
}

// ---- profiles ----

void Mods::readProfiles() {
    Dict kept = fromJson(player.readText(PROFILES).value_or("")).dict();
    for (auto& [name, mods] : kept.get("profiles").dict()) {
        profiles.push_back({name.text(), {}});
        for (auto& [id, on] : mods.dict()) profiles.back().mods[id.text()] = bool(on);
    }
    // The default profile must exist: `choose` falls back to it, and `current` relies on finding
    // the chosen one.
    if (std::ranges::find(profiles, DEFAULT, &Profile::name) == profiles.end())
        profiles.push_back({DEFAULT, {}});
    choose(kept.get("current", DEFAULT));
}
void Mods::keep() const {
    Dict all;
    for (auto& profile : profiles) {
        Dict mods;
        for (auto& [id, on] : profile.mods) mods.set(id, on);
        all.set(profile.name, mods);
    }
    player.writeText(PROFILES, toJson(Dict{{"current", chosen}, {"profiles", all}}));
}
// Needs `chosen` to be the name of a profile, so `choose` has to follow each removal. The
// reference is valid until a profile is added or erased.
Mods::Profile& Mods::current() { return *std::ranges::find(profiles, chosen, &Profile::name); }

// Chooses a profile. Mods added since its last use are off.
void Mods::choose(const std::string& name) {
    chosen = std::ranges::find(profiles, name, &Profile::name) == profiles.end() ? DEFAULT : name;
    // Adds only what is missing; switches that are already set stay.
    for (auto& mod : all) current().mods.try_emplace(mod.id, false);
    keep();
}
void Mods::create(const std::string& name) {
    // The new profile starts as a copy of the current one. It has to be a real copy, as push_back
    // may move the profiles.
    Active mods = current().mods;
    // Mods with errors or warnings start switched off. Ids whose mod is no longer there keep their
    // state, in case it returns.
    for (auto& [id, on] : mods)
        if (auto mod = find(id); mod && !(mod->errors.empty() && mod->warnings.empty())) on = false;
    profiles.push_back({name, mods});
    choose(name);
}
void Mods::erase(const std::string& name) {
    if (name == DEFAULT) return;
    std::erase_if(profiles, [&](auto& profile) { return profile.name == name; });
    // The list can't be empty here, as the default profile is never erased.
    choose(profiles.front().name);
}
// Only the profile changes. The files follow at the next start, in `over`.
void Mods::setActive(const std::string& id, bool on) {
    current().mods[id] = on;
    keep();
}

// ---- at the start ----

std::string Mods::active() const {
    // Gives text such as "me-cat 1.2, you-dog 2.0". A profile may still list mods that were
    // deleted, so each id is looked up. The cast is for `current`, which isn't const; nothing is
    // changed.
    std::vector<std::string> names;
    for (auto& [id, on] : const_cast<Mods*>(this)->current().mods)
        if (auto mod = find(id); on && mod && mod->errors.empty()) names.push_back(id + " " + mod->version);
    return joined(names, ", ");
}

Files Mods::over(Files files) {
    clearLaid(player);
    // The marker is still there but its process isn't: that start ended before the title was
    // reached. If the process runs, another game is just starting, and its marker says nothing
    // about the mods.
    bool hasFailed = player.exists(STARTING) && !isRunning(player.readText(STARTING).value_or(""));
    if (hasFailed) {
        // Saved at once, so the mods stay off in later starts too, until the player switches them
        // on again.
        for (auto& [id, on] : current().mods) on = false;
        keep();
        player.writeText(SWITCHED_OFF, "");
        player.remove(STARTING);
    }
    // `game` collects changed data files and scenes, `made` pictures and sounds, as these two
    // folders of Files are replaced separately.
    Laid game, made;
    ModScenes scenes(files.game);
    for (auto& [id, on] : current().mods) {
        auto mod = std::ranges::find(all, id, &Mod::id);
        if (!on || mod == all.end() || !mod->errors.empty()) continue;
        // Reads the mod again, so that only mods in use take memory.
        auto archive = Archive::read(mod->path, LARGEST_MOD_BYTES);
        for (auto& [path, bytes] : archive.files) {
            Kind kind = kindOf(path);
            // "content/cat.png" goes to "art/content/cat.png", while sounds keep their path. If
            // two mods bring the same file, the later one replaces the earlier one's.
            if (kind == Kind::Picture) made["art/" + path] = bytes;
            if (kind == Kind::Sound) made[path] = bytes;
            if (kind != Kind::Rules && kind != Kind::Texts) continue;
            // Builds on what earlier mods have made of the file, so that the additions of several
            // mods add up.
            auto known = game.find(path);
            std::string text =
                known == game.end() ? files.game.readText(path).value_or("") : textOf(known->second);
            if (kind == Kind::Rules) // put last, as the last of several blocks with the same name counts
                text += "\n\n" + textOf(bytes) + "\n";
            else { // put first, as the first of several texts with the same key counts
                // The heading stays on top: from "keys,en", "HI,Hello" and a mod's "keys,en",
                // "HI,Yo" come the rows "keys,en", "HI,Yo", "HI,Hello". The mod's own heading is
                // dropped; if it has no other row, nothing but a line end is added.
                size_t head = text.find('\n') + 1;
                std::string rows = textOf(bytes);
                text.insert(head, rows.substr(std::min(rows.find('\n'), rows.size() - 1) + 1) + "\n");
            }
            game[path] = bytesOf(text);
        }
        // All mods share `scenes`, so a later mod changes what the earlier ones have left.
        changeScenes(scenes, archive, *mod);
    }
    for (auto& [path, text] : scenes.changed) game[path] = bytesOf(text);
    if (game.empty() && made.empty()) return files;
    std::string process = std::to_string(getpid()), folder = std::string(FOLDER) + "/";
    // Written before the folders are made, so that a crash during that work also counts as a
    // failed start.
    player.writeText(STARTING, process);
    auto laidGame = lay(files.game, player, folder + std::string(GAME_FOLDER_PREFIX) + process, game),
         laidMade = lay(files.made, player, folder + std::string(MADE_FOLDER_PREFIX) + process, made);
    // Both folders or none: otherwise the game starts with its own files, and the switches go off
    // so that `active` names no mod that isn't in use.
    if (laidGame && laidMade)
        files.game = *laidGame, files.made = *laidMade;
    else
        for (auto& [id, on] : current().mods) on = false; // for this start only
    return files;
}
// Ends the time in which a crash is put down to the mods. Without this call the next start would
// switch them off.
void Mods::reachedTitle(const Folder& player) {
    if (player.exists(STARTING)) player.remove(STARTING);
}
// Deletes the marker while asking, so that the player is told once and not at each start.
bool Mods::wereSwitchedOff(const Folder& player) {
    return player.exists(SWITCHED_OFF) && !player.remove(SWITCHED_OFF);
}
