#include "systems/platform/Platform.h"

REGISTER(PlatformService, c) {}
