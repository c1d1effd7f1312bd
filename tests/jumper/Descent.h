// A real run on several machines, with an open mine below the Kolv. All players have the third Tarrow, the
// jumper. The host's player is player1.
//   Descent run(1);
//   run.jumper(1, 2)->throwHook();         // the jumper of player2 on machine 1
#pragma once
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/options/Options.h"
#include "tests/Trip.h"

struct Descent : Trip {
    explicit Descent(int clients = 1, Weather weather = {.delay = 0.1, .loss = 0.02})
        : Trip(clients, weather) {
        setOff([](Loadout& loadout) {
            for (auto& tarrow : loadout.tarrows)
                tarrow->tarrowId = "tarrow3", tarrow->tutorialsActive = false;
        });
        seconds(4);
        openMine({-2, 0}, {5, 10});
        for (size_t i = 0; i < size(); ++i) (*this)[i], Options->singleplayerUseGamepad = true;
    }
    Tarrow3* jumper(size_t machine, int player) {
        (*this)[machine];
        return as<Tarrow3>(Tarrows->getTarrow("player" + std::to_string(player)));
    }
    std::vector<KunaiCarrier*> carriers(size_t machine) {
        (*this)[machine];
        std::vector<KunaiCarrier*> all;
        for (auto& [uid, drop] : Level->drops->drops)
            if (auto found = as<KunaiCarrier>(drop.get()); found && !found->isDying()) all.push_back(found);
        return all;
    }
};
