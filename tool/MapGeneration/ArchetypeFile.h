// The files of archetypes, as people keep them: a tool changes the lines whose values changed, and nothing
// else.
#pragma once
#include "game/mine/MapArchetype.h"

std::string withChanges(std::string text, const MapArchetype& before, const MapArchetype& after);
