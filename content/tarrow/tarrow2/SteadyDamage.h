// Collects the damage of each step and deals it in ten hits a second, because each hit is sent to all peers.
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
