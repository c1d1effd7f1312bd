// The initial values of a new drop, the same on every peer.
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
    double gravityScale = 1, linearDamp = 0;
    std::vector<std::string> carriers{}; // players whose Tarrows carry it from the start
    std::optional<Bytes> data{}; // only for kinds with data of their own: see Carryable::getInitialData
};
