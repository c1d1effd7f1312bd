// A real run of climbers on several machines, from their meeting on: the host's is player1.
//   Descent run(1);
//   run.climber(1, 2)->throwHook();         // on the first client its own
#pragma once
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/options/Options.h"
#include "tests/Trip.h"

struct Descent : Trip {
    explicit Descent(int clients = 1, Weather weather = {.delay = 0.1, .loss = 0.02})
        : Trip(clients, weather) {
        REQUIRE(reach(LOADOUT_STAGE_SYNC));
        (*this)[0].tap("ui_accept");
        for (int i = 0; i < 120; ++i) { // the stages on the way make new records
            (*this)[0];
            for (auto& tarrow : Level->loadout->tarrows)
                tarrow->tarrowId = "tarrow3", tarrow->tutorialsActive = false;
            step();
        }
        REQUIRE(reach(LEVEL_STAGE_SYNC));
        seconds(4);
        std::vector<Vec2i> hall;
        for (int i = 0; i < 50; ++i) hall.push_back({i % 5 - 2, i / 5});
        for (int pass = 0; pass < 10; ++pass) (*this)[0], Level->map->freeTiles(hall), steps(4);
        for (size_t i = 0; i < size(); ++i) (*this)[i], Options->singleplayerUseGamepad = true;
    }
    Tarrow3* climber(size_t machine, int player) {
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
