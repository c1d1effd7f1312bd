// The services of a program that has just started. Settings and saves are in the folder that the test gives.
#pragma once
#include "game/GameWorld.h"
#include "game/Services.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/telemetry/Backend.h"
#include "tests/Game.h"
#include "tests/io/temporary.h"

inline Files withPlayer(Folder player) {
    Files files = Files::besideProgram("kolv-tests");
    files.player = std::move(player);
    return files;
}

struct Start : Game {
    explicit Start(Folder player, uint64_t seed = 1) : Game(seed, withPlayer(std::move(player))) {
        makeServices(*this);
        Platform->init(false);
        GameWorld->init();
        Options->init();
        Backend->init();
    }
};
