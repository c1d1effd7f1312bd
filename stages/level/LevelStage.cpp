#include "stages/level/LevelStage.h"

REGISTER(LevelStage, c) {}
