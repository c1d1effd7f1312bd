// What serves a team or one player of it: gadgets, additions of a Tarrow, parts of a HUD.
#pragma once
#include <string>

struct Owned {
    virtual ~Owned() = default;
    std::string teamId, playerId;
};
