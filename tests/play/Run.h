// A newcomer's game that fails a test on any error line, played by robots.
#pragma once
#include "tests/play/robot/Playing.h"
#include "tests/records/Start.h"

struct Run : private TemporaryFolder, Game, Playing {
    explicit Run(uint64_t seed)
        : Game(seed, withPlayer(Folder(path))), Playing(static_cast<Program&>(*this)) {}
};
