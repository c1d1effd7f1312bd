// The colours that Tarrows wear. If a world's palette is too close to a player's colour, the Tarrow wears
// another one there.
#pragma once
#include "engine/core/Value.h"
#include <string>

std::string wornColour(const std::string& playerId); // also works for a player whose Tarrow doesn't exist yet
std::string colourInPalette(const std::string& colorId, const Dict& who); // `who` is only for the log
