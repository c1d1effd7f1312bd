#include "game/SaveGame.h"
#include "engine/io/Json.h"
#include "game/GameWorld.h"
#include "systems/logger/Logger.h"

REGISTER(SaveGameService, c) {}

void SaveGameService::loadRollingMetaState() {
    for (auto id : {"kolv1", "tarrow1", "shield", "relichunt", "world1", "regular-small",
                    "difficulty-relaxed", "difficulty-hard", "difficulty-brutal", "prestige-countdown"})
        GameWorld->unlockElement(id);
}

void SaveGameService::loadTutorialStages() {
    auto text = Program::current->settings.files.player.readText(TUTORIALS_FILE);
    Dict stages = text ? fromJson(*text).dict() : Dict();
    if (stages.empty()) return;
    GameWorld->tutorialStages.clear();
    for (auto& [id, stage] : stages) GameWorld->tutorialStages[id.text()] = stage.as<int>();
}

void SaveGameService::persistTutorialStages() {
    Dict stages;
    for (auto& [id, stage] : GameWorld->tutorialStages) stages.set(id, stage);
    if (auto fault = Program::current->settings.files.player.writeText(TUTORIALS_FILE, toJson(stages)))
        Logger->error("Failed to save tutorials file with error code " + std::to_string(fault.value()),
                      "GameWorld.persistTutorialStages");
}
