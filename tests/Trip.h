// Takes a session from the stage in which its players meet through the landing into the level.
//   Trip party(1);
//   party.setOff();                          // all are in the level
//   party.openMine({-2, 0}, {5, 6});         // below the Kolv
#pragma once
#include "game/loadout/Loadout.h"
#include "tests/Session.h"
#include "tests/map/Open.h"
#include <map>

struct Trip : Session {
    using Session::Session;
    ~Trip() {
        for (auto& [i, game] : dead) games[i] = std::move(game);
    }

    // Ends a program without a farewell, so that the others notice only after a while.
    void kill(size_t i) { dead[i] = std::move(games[i]); }
    std::vector<size_t> living() const {
        std::vector<size_t> all;
        for (size_t i = 0; i < size(); ++i)
            if (games[i]) all.push_back(i);
        return all;
    }

    // Waits until all living machines are in the given state, and then for a second. False if they don't get
    // there.
    bool reach(ConnectionState state) {
        for (int frame = 0; frame < 20'000; ++frame) {
            steps(1);
            bool there = true;
            for (size_t i : living()) {
                (*this)[i];
                there = there && Network->localConnectionState == state && !StageManager->isSwitchingStage();
            }
            if (there) return seconds(1), true;
        }
        return false;
    }

    // Starts the run. `choose` changes the loadout of each machine again and again on the way, as each stage
    // makes a new loadout.
    void setOff(const std::function<void(Loadout&)>& choose = nullptr) {
        REQUIRE(reach(LOADOUT_STAGE_SYNC));
        (*this)[0].tap("ui_accept");
        for (int now = 0; choose && now < 120; ++now, steps(1))
            for (size_t i : living()) (*this)[i], choose(*Level->loadout);
        REQUIRE(reach(LEVEL_STAGE_SYNC));
    }
    void openMine(Vec2i corner, Vec2i size) {
        openCells(corner, size, [this] { steps(4), (*this)[0]; });
    }

private:
    std::map<size_t, std::unique_ptr<Game>> dead;
};
