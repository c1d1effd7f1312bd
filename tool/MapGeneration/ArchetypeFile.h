// Puts changed values into the text of an archetype's file, which describes a kind of mine. All other lines
// stay as people wrote them.
#pragma once
#include "game/mine/MapArchetype.h"

std::string withChanges(std::string text, const MapArchetype& before, const MapArchetype& after);
