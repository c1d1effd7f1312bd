// Compares what the machines of a party know once a run is over.
//   SameEnd end;                              // what the current program knows: the host's
//   far.at(guest), end.check();               // fails if the guest's program knows anything else
#pragma once
#include "content/map/Map.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include <doctest/doctest.h>
#include <map>

class SameEnd {
public:
    SameEnd() {
        for (auto [key, value] : Data->all())
            if (!goesOn(key)) values[std::string(key)] = value;
    }
    void check() const {
        CHECK(GameWorld->gameover);
        CHECK(GameWorld->won == isWon);
        CHECK(Level->map->getMapData() == grid);
        for (auto& [key, value] : values) CHECK_MESSAGE(Data->ofOr(key, Value()) == value, key);
    }

private:
    // Values that still change after the end, so that other machines hear of them a little later: the clock
    // of the wave, and the health of a Kolv that was lost.
    bool goesOn(std::string_view key) const {
        return key.ends_with("wavepresenttime") || (!isWon && key.ends_with("kolv.health"));
    }
    bool isWon = GameWorld->won;
    Dict grid = Level->map->getMapData();
    std::map<std::string, Value> values;
};
