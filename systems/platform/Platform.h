// The store or system that the game runs on.
#pragma once
#include "engine/scene/Service.h"

class PlatformService : public Node {
    NODE(PlatformService, Node)
public:
    void init(bool /*useStoreWhileDeveloping*/) {}
    std::string get_platform_id() const { return "dummy"; }
    std::string get_user_id() const { return "1"; }
    std::string get_username() const { return "User(Dummy)-" + get_user_id(); }
    bool is_network_available() const { return true; }
    bool is_crossplay_enabled() const { return false; } // where the system decides about it
};

inline Service<PlatformService> Platform;
