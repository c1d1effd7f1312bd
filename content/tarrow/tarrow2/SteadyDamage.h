// Damage that comes in each step, dealt in ten blows a second, as all peers are told of each blow.
#pragma once
#include "engine/core/Object.h"
#include <string>

class Tile;

class SteadyDamage {
public:
    void add(Tile& tile, Vec2 way, double damage, double dt, const std::string& teamId = "",
             const std::string& tarrowTechId = "");

private:
    Weak<Tile> target;
    double owed = 0, time = 0;
};
