/*
 * Registers Bridge and Gun with empty bodies.
 */
#include "tests/ore/Shaft.h"

REGISTER(Bridge, c) {}
REGISTER(Gun, c) {}
