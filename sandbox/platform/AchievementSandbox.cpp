/*
 * Lets a developer choose an achievement from a list and try the store's calls on it, with each
 * result written as a line to the output label. The buttons are wired in onBuilt(), while the
 * platform is started in onReady(), before the user's id and name are asked for.
 */
#include "sandbox/platform/AchievementSandbox.h"
#include "engine/core/TextForm.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"
#include "systems/platform/Platform.h"

REGISTER(AchievementSandbox, c) {}

void AchievementSandbox::onBuilt() {
    Super::onBuilt();
    auto list = descendant<ItemList>("Achievements");
    for (auto name : {"ACHIEVEMENT_LASER_WINGAME", "ACHIEVEMENT_GAME_START"}) list->addItem(name);
    // selected() takes the front of the chosen texts, which must not be empty, so one item is on
    // from the start.
    list->item(0)->setOnSilently(true);
    press("UnlockButton", [this] { unlock(); });
    press("GetButton", [this] { lookUpAndReset(); });
}
void AchievementSandbox::onReady() {
    Super::onReady();
    Platform->init(true);
    descendant<Label>("SteamID")->setText("Steam ID: " + Platform->getUserId());
    descendant<Label>("Username")->setText("Username: " + Platform->getUsername());
}

std::string AchievementSandbox::selected() const {
    return descendant<ItemList>("Achievements")->chosenTexts().front();
}
void AchievementSandbox::append(const std::string& line) {
    auto output = descendant<Label>("Output");
    output->setText(output->text() + line + "\n");
}

void AchievementSandbox::unlock() {
    std::string name = selected();
    append("----" + name);
    append("[STEAM] Achievement " + name + " set correctly: " + toText(Platform->unlockAchievement(name)));
    append("[STEAM] Stats and achievements stored correctly: " + toText(Platform->storeStats()));
}
void AchievementSandbox::lookUpAndReset() {
    std::string name = selected();
    // Looked up before the reset below, so the line shows the state as it was until now.
    append("[STEAM] Achievement " + name + " get correctly: " + toText(Platform->getAchievement(name)));
    Platform->requestUserStats();
    Platform->resetAllStatsAndAchievements();
}
