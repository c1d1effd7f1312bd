// What serves a team or one player of it: gadgets, additions of a Tarrow, parts of a HUD.
#pragma once
#include <string>
#include <string_view>

struct Owned {
    virtual ~Owned() = default;
    std::string teamId, playerId;
    double value(std::string_view key) const; // of its team: ".orchard.growthtime"; 0 if there is none
};
