// A game whose player has a folder of their own, without settings yet.
#pragma once
#include "game/Services.h"
#include "systems/options/Options.h"
#include "tests/Game.h"
#include <filesystem>

struct Desk : Game {
    int warnings = 0;
    const Folder& folder() { return settings.files.player; }
    Desk() : Game(1, files()) {
        makeServices(*this);
        log.listen([this](Log::Level level, std::string_view) { warnings += level != Log::Level::Info; },
                   true);
        for (auto file : {"options.txt", "keybindings_4.cfg"}) folder().remove(file);
    }
    static Files files() {
        auto files = Files::besideProgram("kolv-tests");
        auto own = std::filesystem::temp_directory_path() / "kolv-test-options";
        std::filesystem::create_directories(own);
        files.player = Folder(own.string());
        return files;
    }
    void load(std::string_view text) {
        warnings = 0;
        CHECK(!folder().writeText("options.txt", text));
        Options->loadOptions();
    }
};
