// The player's settings.
#pragma once
#include "engine/scene/Service.h"

class OptionsService : public Node {
    NODE(OptionsService, Node)
public:
    double gamepadStickDeadZone = 0.2;
    bool enableSplitScreen = false, enableCrossplay = true, allowOnlineMultiplayer = true;
    std::string fixedLocale; // this language instead of the stored one
    void init() {}
};

inline Service<OptionsService> Options;
