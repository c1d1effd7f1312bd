#include "stages/level/Level.h"

REGISTER(LevelService, c) {}
