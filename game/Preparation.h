// Functions for GameMode::prepareRun, which changes a run on the host before its mine is made.
#pragma once
#include "game/mine/MapArchetype.h"

// Some upgrades are available only while a limit is open: see systems/data/Upgrade.h.
void openLimit(const std::string& owner, std::string_view limit);
void closeLimit(const std::string& owner, std::string_view limit);
MapArchetype mineNamed(const std::string& archetype); // the default mine if there is no such file
void setMonstersOf(const std::string& worldId);
