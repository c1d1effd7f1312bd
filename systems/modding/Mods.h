// Mods change pictures, sounds, scenes, texts and rules. Each is a folder or a .zip in `mods/` of the
// player's folder:
//
//   manifest.json             {"id": "anna-goldrush", "name": "Gold rush", "version": "1.0",
//                              "authors": ["Anna"], "description": "...", "game_versions": ["0.9"]}
//   content/icons/lift.png    takes the place of the game's own; so do scenes, and sound/gui_select.ogg
//   upgrades.yaml             adds single upgrades or replaces them; so do the other two data files, and
//                             the tables of texts in systems/localization/translations/
//
// They are laid over the game's files once, when it starts: `files = Mods(files.player).over(files)`.
#pragma once
#include "engine/io/Archive.h"
#include "engine/io/Files.h"

struct Mod {
    struct Fault {
        std::string key, detail; // a text, and the file that it is about
    };
    std::string id, name, version, description; // the id is "author-name"
    std::vector<std::string> authors, gameVersions;
    std::vector<Fault> errors, warnings; // with errors it stays off
    std::string path;                    // of its folder or archive
};

class Mods {
public:
    static constexpr const char* FOLDER = "mods";
    static constexpr const char* DEFAULT = "default"; // the profile that is always there
    static constexpr int RESTART = 88;                // the exit code with which the game begins anew
    using Active = std::map<std::string, bool>;       // by id
    struct Profile {
        std::string name;
        Active mods;
    };

    explicit Mods(Folder player);
    std::vector<Mod> all;
    const Mod* find(std::string_view id) const;

    // ---- profiles: each change is kept at once ----
    std::vector<Profile> profiles; // never empty
    Profile& current();
    void choose(const std::string& profile);
    void create(const std::string& profile);
    void erase(const std::string& profile);
    void setActive(const std::string& id, bool on);

    // ---- at the start ----
    // If the last start with mods did not come as far as the title, they are switched off now.
    Files over(Files files);
    std::string active() const; // ids and versions, as peers compare them
    static void reachedTitle(const Folder& player);
    static bool wereSwitchedOff(const Folder& player); // tells it once

private:
    void readProfiles();
    void keep() const;
    static Mod read(const std::string& path);

    Folder player;
    std::string chosen = DEFAULT;
};
