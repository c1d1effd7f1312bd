#include "systems/network/Network.h"

REGISTER(NetworkService, c) {}

std::vector<int> NetworkService::peersIn(std::initializer_list<ConnectionState>) const { return net().peers(); }
