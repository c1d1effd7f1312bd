// The weather over one team. So far it is always fine.
#pragma once
#include "engine/scene/Node.h"

class WeatherSystem : public Node {
    NODE(WeatherSystem, Node)
public:
    std::string teamId;
};
