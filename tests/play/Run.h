// A new player's game, played by robots. Any error in the log fails the test.
#pragma once
#include "tests/play/robot/Playing.h"
#include "tests/records/Start.h"

struct Run : private TemporaryFolder, Game, Playing {
    explicit Run(uint64_t seed)
        : Game(seed, withPlayer(Folder(path))), Playing(static_cast<Program&>(*this)) {}
};
