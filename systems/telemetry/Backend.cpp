#include "systems/telemetry/Backend.h"

REGISTER(BackendService, c) {}
