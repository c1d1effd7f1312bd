// What players have achieved, as the platform keeps it.
#pragma once
#include "engine/scene/Service.h"

class AchievementsService : public Node {
    NODE(AchievementsService, Node)
public:
    void checkAchievementsAndUnlocks() {}
    void addIfOpen(Node* /*parent*/, std::string_view /*id*/, const std::string& /*teamOrPlayerId*/ = "") {}
    void triggerIfOpen(std::string_view /*id*/) {}
    void incrementStat(std::string_view) {}
};

inline Service<AchievementsService> Achievements;
