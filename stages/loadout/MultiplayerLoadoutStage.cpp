#include "stages/loadout/MultiplayerLoadoutStage.h"

REGISTER(MultiplayerLoadoutStage, c) {}
