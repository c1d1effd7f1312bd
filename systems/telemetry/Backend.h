// Events for those who balance the game; nothing is sent yet.
#pragma once
#include "engine/scene/Service.h"

class BackendService : public Node {
    NODE(BackendService, Node)
public:
    void init() {}
    void event(std::string_view, const Dict& = {}) {}
    void sendBufferedEvents() {}
};

inline Service<BackendService> Backend;
