// Writes changed values into the files of archetypes. All other lines stay as people wrote them.
#pragma once
#include "game/mine/MapArchetype.h"

std::string withChanges(std::string text, const MapArchetype& before, const MapArchetype& after);
