#include "systems/network/Network.h"

REGISTER(NetworkService, c) {}
