#pragma once
// The present price of an upgrade, so that tests hold when prices change.
#include "game/GameWorld.h"

inline int price(std::string_view id) { return *(*GameWorld->upgrades.find(id))->costOf("iron"); }
