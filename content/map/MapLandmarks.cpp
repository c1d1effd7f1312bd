// The looks of the mine's layers.
#include "content/map/Map.h"
#include "game/GameWorld.h"
#include "stages/level/Level.h"
#include "systems/Utils/Shuffle.h"

// The same on every peer, from the run's seed.
std::vector<std::string> Map::generateBiomes() {
    Random dice{uint64_t(Level->levelSeed)};
    std::vector<std::string> names{"grey"};
    auto add = [&](std::string first, std::string second, std::string third) {
        for (auto& name : {first, second, third}) names.push_back(name);
    };
    if (dice.real() > 0.4) dice.real() > 0.5 ? add("green", "yellow", "red") : add("green", "red", "yellow");
    else if (dice.real() > 0.5) dice.real() > 0.2 ? add("yellow", "green", "red") : add("yellow", "red", "green");
    else dice.real() > 0.2 ? add("red", "green", "yellow") : add("red", "yellow", "green");
    names.insert(dice.real() > 0.25 ? names.end() : names.end() - 2, "blue");

    std::vector<std::string> every;
    for (auto& biome : BIOME_LIST) every.emplace_back(biome.name);
    auto available = every;
    for (int i = 0; i < 99; ++i) {
        std::string pick = available[dice.whole() % available.size()];
        if (pick == names.back() || pick == names[names.size() - 2]) continue;
        names.push_back(pick);
        std::erase(available, pick);
        if (!available.empty()) continue;
        available = every;
        std::erase(available, pick);
    }
    for (int i = 0; names.size() < 30 && i < 4; ++i) {
        auto more = every;
        shuffle(more, dice);
        names.insert(names.end(), more.begin(), more.end());
    }
    return names;
}
