// A relic hunt on several machines: the host's level has room for three players, and clients come into it.
//   Hunt hunt;                 // with one client; Hunt(2, files, 4) has two, and room for one more
//   size_t late = hunt.come(); // and another
#pragma once
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "tests/Session.h"
#include "tests/level/Night.h"

struct Hunt : Session {
    using Spoil = std::function<void(LevelStartData&)>; // the last word about what the run starts with
    explicit Hunt(int clients = 1, Files files = withMeeting(), int seats = 3)
        : Hunt(clients, files, Spoil(), seats) {}
    Hunt(int clients, Files files, const Spoil& spoil, int seats = 3) : Session(0, {}, files) {
        (*this)[0];
        auto data = std::make_shared<LevelStartData>();
        data->loadout = Loadout::default_();
        data->loadout->loadTarrows();
        data->loadout->tarrows[0]->peerId = 1;
        for (int seat = 2; seat <= seats; ++seat) {
            data->loadout->tarrows.push_back(Loadout::createDefaultTarrow());
            data->loadout->tarrows.back()->playerId = "player" + std::to_string(seat);
        }
        Level->levelSeed = 5;
        GameWorld->prepareLevelStart(*data);
        data->tileData = smallMine();
        data->biomes = {"grey"};
        if (spoil) spoil(*data);
        StageManager->startStage("stages/level/level", data);
        seconds(5);
        while (clients-- > 0) come();
    }
    size_t come() {
        size_t client = join();
        for (int patience = 1200; patience > 0 && stateOf(client) != LEVEL_STAGE_SYNC; --patience) steps(1);
        seconds(1);
        return client;
    }
};
