#include "stages/client/LoadingStage.h"

REGISTER(LoadingStage, c) {}
