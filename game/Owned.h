// Base of things that belong to a team or player: gadgets, additions to a Tarrow, parts of a HUD.
#pragma once
#include <string>
#include <string_view>

struct Owned {
    virtual ~Owned() = default;
    std::string teamId, playerId;
    double value(std::string_view key) const; // a property of its team: ".orchard.growthtime"; 0 if missing
};
