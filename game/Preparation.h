// What game modes prepare a run with: on the host, before the mine is made. See GameMode::prepareRun.
#pragma once
#include "game/mine/MapArchetype.h"

void openLimit(const std::string& owner, std::string_view limit); // does nothing if it is open
void closeLimit(const std::string& owner, std::string_view limit);
MapArchetype mineNamed(const std::string& archetype); // the default mine if there is no such file
void setMonstersOf(const std::string& worldId);
