#pragma once
// What an upgrade costs at the moment, so that no test knows prices by heart.
#include "game/GameWorld.h"

inline int price(std::string_view id) { return *(*GameWorld->upgrades.find(id))->costOf("iron"); }
