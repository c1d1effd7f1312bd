/*
 * Registers the weather node and makes its team a named field.
 */
#include "content/worlds/WeatherSystem.h"

REGISTER(WeatherSystem, c) { c.field("teamId", &WeatherSystem::teamId); }
