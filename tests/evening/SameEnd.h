// What every machine of a party has to know alike once a run is over.
//   SameEnd end;                              // of the current program, the host's
//   far.at(guest), end.check();               // of another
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
            if (!key.ends_with("wavepresenttime")) // a clock that runs on over the ruins
                values[std::string(key)] = value;
    }
    void check() const {
        CHECK(GameWorld->gameover);
        CHECK(GameWorld->won == isWon);
        CHECK(Level->map->getMapData() == grid);
        for (auto& [key, value] : values) CHECK_MESSAGE(Data->ofOr(key, Value()) == value, key);
    }

private:
    bool isWon = GameWorld->won; // as luck has it
    Dict grid = Level->map->getMapData();
    std::map<std::string, Value> values;
};
