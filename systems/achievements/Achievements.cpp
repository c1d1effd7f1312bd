#include "systems/achievements/Achievements.h"

REGISTER(AchievementsService, c) {}
