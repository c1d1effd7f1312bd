#include "stages/landing/ClientLandingStage.h"

REGISTER(ClientLandingStage, c) {}
