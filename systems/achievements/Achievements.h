// What players have achieved, as the platform keeps it.
#pragma once
#include "engine/scene/Service.h"

class AchievementsService : public Node {
    NODE(AchievementsService, Node)
public:
    void checkAchievementsAndUnlocks() {}
    void incrementStat(std::string_view) {}
};

inline Service<AchievementsService> Achievements;
