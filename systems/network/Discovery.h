// Finds sessions of the local network. Not there yet: players type an address.
#pragma once
#include "engine/scene/Service.h"

class DiscoveryService : public Node {
    NODE(DiscoveryService, Node)
public:
    void start_discovering() {}
    void stop_discovering() {}
    void start_discovery_server() {}
    void stop_discovery_server() {}
};

inline Service<DiscoveryService> Discovery;
