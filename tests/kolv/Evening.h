// A host and a guest in their first evening at a Kolv of that kind, on a line as it is; somebody may come
// late.
//   Evening party("kolv2");
//   party.fight(1);                 // the guest sits down and takes the weapon
//   size_t late = party.joinLate();
#pragma once
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/Trip.h"
#include "tests/kolv/Crew.h"

struct Evening : Trip {
    explicit Evening(const std::string& kolvId) : Trip(1, {.delay = 0.1}) {
        REQUIRE(reach(LOADOUT_STAGE_SYNC));
        (*this)[0].tap("ui_accept");
        for (int now = 0; now < 120; ++now, step())
            for (size_t machine : {0, 1}) { // whichever loadout it makes
                (*this)[machine];
                for (auto& kolv : Level->loadout->kolvs) kolv->kolvId = kolvId;
            }
        REQUIRE(reach(LEVEL_STAGE_SYNC));
        seconds(4);
    }
    void fight(size_t player) {
        for (int page = 0; page < 3; ++page) (*this)[player].tap("ui_accept"), seconds(0.7); // of the hint
        (*this)[player];
        Crew::station()->useHit(Tarrows->local.first());
        seconds(0.5);
        (*this)[player].tap("kolv_battle");
        seconds(0.5);
    }
    void getUp(size_t player) {
        (*this)[player];
        Crew::station()->forceTarrowExit();
        Crew::station()->exitStation();
    }
    size_t joinLate(const std::function<void()>& meanwhile = [] {}) {
        size_t late = join();
        for (int patience = 20'000; patience > 0 && stateOf(late) != LEVEL_STAGE_SYNC; --patience) {
            if (patience % 20 == 0) meanwhile();
            step();
        }
        return late;
    }
};
