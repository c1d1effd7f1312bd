#include "systems/network/Discovery.h"

REGISTER(DiscoveryService, c) {}
