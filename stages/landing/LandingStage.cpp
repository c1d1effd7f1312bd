#include "stages/landing/LandingStage.h"

REGISTER(LandingStage, c) {}
