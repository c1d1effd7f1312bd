// Mods change pictures, sounds, scenes, texts and rules. Each is a folder or a .zip in `mods/` of the
// player's folder:
//
//   manifest.json                     {"id": "anna-goldrush", "name": "Gold rush", "version": "1.0",
//                                      "authors": ["Anna"], "description": "...", "game_versions": ["0.9"]}
//   content/icons/lift.png            replaces the game's own, and so does sound/gui_select.ogg
//   content/drop/iron/IronDrop.yaml   changes a scene: see ModScenes.h
//   upgrades.yaml                     adds single upgrades or replaces them; so do the other two data files,
//                                     and the tables of texts in systems/localization/translations/
//
// Files of mods replace the game's when it starts: `files = Mods(files.player).over(files)`.
#pragma once
#include "engine/io/Archive.h"
#include "engine/io/Files.h"
#include "engine/scene/Program.h"

struct Mod {
    struct Fault {
        std::string key, detail; // key of the message, and the file or mod concerned
    };
    std::string id, name, version, description; // id: "author-name"
    std::vector<std::string> authors, gameVersions;
    std::vector<Fault> errors, warnings; // a mod with errors stays off
    std::string path, stamp;             // `path`: its folder or .zip; `stamp` changes with its files
};
// What the program has read of the mods so far, so that the popup reads only new and changed ones.
struct KnownMods : Room {
    std::vector<Mod> all;
};

class Mods {
public:
    static constexpr const char* FOLDER = "mods";
    static constexpr const char* DEFAULT = "default"; // this profile always exists
    static constexpr int RESTART_EXIT_CODE = 88;      // makes `main` restart the game
    using Active = std::map<std::string, bool>;       // mods by id: on or off
    struct Profile {
        std::string name;
        Active mods;
    };

    explicit Mods(Folder player, const std::vector<Mod>& known = {});
    std::vector<Mod> all;
    const Mod* find(std::string_view id) const;

    // ---- profiles: each says which mods are on. Changes are saved at once ----
    std::vector<Profile> profiles; // never empty
    Profile& current();
    void choose(const std::string& profile);
    void create(const std::string& profile);
    void erase(const std::string& profile);
    void setActive(const std::string& id, bool on);

    // ---- at the start ----
    // Adds the mods to the game's files. Switches them off if the last start with mods failed before the
    // title.
    Files over(Files files);
    std::string active() const; // ids and versions of the mods in use, for peers to compare
    static void reachedTitle(const Folder& player);
    static bool wereSwitchedOff(const Folder& player); // true at the first call after a failed start

private:
    void readProfiles();
    void keep() const;
    static Mod read(const std::string& path);

    Folder player;
    std::string chosen = DEFAULT;
};
