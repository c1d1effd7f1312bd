/*
 * Registers the spawner without fields; its overrides are in the header.
 */
#include "stages/loadout/LoadoutTarrowSpawner.h"

REGISTER(LoadoutTarrowSpawner, c) {}
