/*
 * Registers the spawner as a node type; what it does is in the header.
 */
#include "stages/deviceselection/DeviceSelectionTarrowSpawner.h"

REGISTER(DeviceSelectionTarrowSpawner, c) {}
