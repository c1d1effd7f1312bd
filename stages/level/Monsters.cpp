/*
 * Registers the node type with an empty body, so nothing is bound.
 */
#include "stages/level/Monsters.h"

REGISTER(Monsters, c) {}
