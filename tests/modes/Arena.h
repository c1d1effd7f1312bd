// A run of any mode on several machines, or one: the host's level has a small mine for each team, and clients
// come into it.
//   Arena arena({.mode = "versus", .config = {{"versus-wincondition", "deathmatch"}}, .teams = 2});
//   arena.come();                         // a client
//   arena.apply("team1.kolv.health", 0);  // on the host
#pragma once
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Session.h"
#include "tests/level/Night.h"
#include "tests/modes/EndPanels.h"

struct Arena : Session {
    struct Kind {
        std::string mode;
        Dict config;
        int teams = 1, seats = 2;
        std::string mods = "", tarrow = "tarrow1";
        // changes the start data before the level is built
        std::function<void(LevelStartData&)> spoil = nullptr;
    };
    explicit Arena(const Kind& kind, Weather weather = {}) : Session(0, weather) {
        (*this)[0];
        Network->activeMods = kind.mods;
        auto data = runInSmallMine(kind.teams, kind.seats, [&](Loadout& loadout) {
            loadout.modeId = kind.mode;
            loadout.modeConfig = kind.config;
            for (auto& tarrow : loadout.tarrows) tarrow->tarrowId = kind.tarrow;
        });
        if (kind.spoil) kind.spoil(*data);
        StageManager->startStage("stages/level/level", data);
        seconds(5);
        (*this)[0];
    }

    // ---- on the host ----
    void apply(const std::string& key, const Value& value) { (*this)[0], Data->apply(key, value); }
    Value of(const std::string& key, size_t machine = 0) {
        return (*this)[machine], Data->ofOr(key, Value());
    }
    void wave(const std::string& team = "team1") { // counts one more wave, which some modes reward
        (*this)[0];
        Data->apply(team + ".monsters.cycle", Data->whole(team, ".monsters.cycle") + 1);
    }

    // ---- on each machine ----
    static RunFinishedPopup* panel() {
        return Level->stage->descendant<RunFinishedPopup>("RunFinishedPopup");
    }
    std::vector<std::string> read(std::string_view label) { // the text of this label on each machine's panel
        std::vector<std::string> all;
        for (size_t i = 0; i < size(); ++i) {
            (*this)[i];
            auto found = panel() ? panel()->descendant<Label>(label) : nullptr;
            all.push_back(found ? found->shownText() : "no " + std::string(label));
        }
        return all;
    }
};
