// A game whose player has a folder of their own, without settings yet.
#pragma once
#include "game/Services.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

struct Desk : Game {
    int warnings = 0;
    const Folder& folder() { return settings.files.player; }
    Desk() {
        makeServices(*this);
        log.listen([this](Log::Level level, std::string_view) { warnings += level != Log::Level::Info; },
                   true);
    }
    void load(std::string_view text) {
        warnings = 0;
        CHECK(!folder().writeText("options.txt", text));
        Options->loadOptions();
    }
};
