// A host and a guest who play with a kind of Kolv that is new to them. Packets take 0.1 seconds. Others may
// join later.
//   Evening party("kolv2");
//   party.fight(1);                 // the guest sits down and takes the weapon
//   size_t late = party.come();
#pragma once
#include "game/Tarrows.h"
#include "tests/Trip.h"
#include "tests/kolv/Crew.h"

struct Evening : Trip {
    explicit Evening(const std::string& kolvId) : Trip(1, {.delay = 0.1}) {
        setOff([&](Loadout& loadout) {
            for (auto& kolv : loadout.kolvs) kolv->kolvId = kolvId;
        });
        seconds(4);
    }
    void fight(size_t player) {
        // turns the pages of the introduction
        for (int page = 0; page < 3; ++page) (*this)[player].tap("ui_accept"), seconds(0.7);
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
};
