/*
 * Lets a watcher trigger its achievement once and then free itself.
 */
#include "systems/achievements/AchievementWatcher.h"
#include "systems/achievements/Achievements.h"

REGISTER(AchievementWatcher, c) {}

void AchievementWatcher::trigger() {
    if (isDying()) return;
    Achievements->triggerIfOpen(id);
    free();
}
