// Some palettes come so close to a player's colour that its Tarrow wears another one in them.
#pragma once
#include "engine/core/Value.h"
#include <string>

std::string wornColour(const std::string& playerId); // also of one whose Tarrow isn't there yet
std::string colourInPalette(const std::string& colorId, const Dict& who); // `who` is for the log
