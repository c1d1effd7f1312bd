// A relic hunt on several machines: the host's level has room for three players, and clients come into it.
//   Hunt hunt;                 // with one client; Hunt(2, files, 4) has two, and room for one more
//   size_t late = hunt.come(); // one more client joins
#pragma once
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "tests/Session.h"
#include "tests/level/Night.h"

struct Hunt : Session {
    using Spoil = std::function<void(LevelStartData&)>; // changes the start data before the level is built
    explicit Hunt(int clients = 1, Files files = withMeeting(), int seats = 3)
        : Hunt(clients, files, Spoil(), seats) {}
    Hunt(int clients, Files files, const Spoil& spoil, int seats = 3) : Session(0, {}, files) {
        (*this)[0];
        auto data = runInSmallMine(1, seats);
        if (spoil) spoil(*data);
        StageManager->startStage("stages/level/level", data);
        seconds(5);
        while (clients-- > 0) come();
    }
};
