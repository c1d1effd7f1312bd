// The store or system that the game runs on.
#pragma once
#include "engine/scene/Service.h"

class PlatformService : public Node {
    NODE(PlatformService, Node)
public:
    void init(bool /*useStoreWhileDeveloping*/) {}
    std::string platform_id = "dummy"; // see Utils for the others
    std::string get_platform_id() const { return platform_id; }
    std::string get_user_id() const { return "1"; }
    std::string get_username() const { return "User(Dummy)-" + get_user_id(); }
    bool is_network_available() const { return true; }
    bool is_crossplay_enabled() const { return false; } // where the system decides about it
    // Consoles ask their player whether to play with other systems.
    bool crossplay_privilege = false;
    void check_crossplay_privilege(const std::function<void(bool allowed)>& answer) {
        answer(crossplay_privilege);
    }
};

inline Service<PlatformService> Platform;
