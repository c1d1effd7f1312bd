// What a new drop begins with, on every peer alike.
#pragma once
#include "engine/io/Packing.h"
#include "engine/math/Vec2.h"
#include <optional>
#include <string>
#include <vector>

struct DropSpawn {
    std::string type; // "iron", "relic" ...
    Vec2 position;
    std::string team;
    Vec2 impulse;
    double gravity_scale = 1, linear_damp = 0;
    std::vector<std::string> carriers{}; // players whose Tarrows have it at once
    std::optional<Bytes> data{};         // of kinds that keep some: see Carryable::get_initial_data
};
