// A party on its road through a whole run: meeting, landing, level.
//   Trip party(1);
//   REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
//   party[0].tap("ui_accept");
//   REQUIRE(party.reach(LEVEL_STAGE_SYNC));
#pragma once
#include "stages/landing/LandingStage.h"
#include "tests/Session.h"
#include <map>
#include <thread>

struct Trip : Session {
    using Session::Session;
    ~Trip() {
        for (auto& [i, game] : dead) games[i] = std::move(game);
    }

    // Its program says no farewell, and the others notice after a while.
    void kill(size_t i) { dead[i] = std::move(games[i]); }
    std::vector<size_t> living() const {
        std::vector<size_t> all;
        for (size_t i = 0; i < size(); ++i)
            if (games[i]) all.push_back(i);
        return all;
    }

    // Mines are made in real time, on threads of their own: who waits for one must not lose patience.
    void step() {
        steps(1);
        (*this)[0];
        auto landing = as<LandingStage>(StageManager->currentStage);
        if (landing && !landing->generationFinished)
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
    }

    // All who live; a second later, if they get there.
    bool reach(ConnectionState state) {
        for (int frame = 0; frame < 20'000; ++frame) {
            step();
            bool there = true;
            for (size_t i : living()) {
                (*this)[i];
                there =
                    there && Network->local_connection_state == state && !StageManager->isSwitchingStage();
            }
            if (there) return seconds(1), true;
        }
        return false;
    }

private:
    std::map<size_t, std::unique_ptr<Game>> dead;
};
