/*
 * Decides when a run may be saved, writes its files as one set, and reads or puts aside what is
 * already there. Requests meet in saveGame, which writes at once or leaves one waiting request
 * that frame carries out when canSave allows it. frame also notices new runs and changed progress,
 * and deals with the run first. Paths of run files come from one SaveSlots object per folder.
 */
#include "game/SaveGame.h"
#include "content/map/Map.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/io/Sealed.h"
#include "engine/render/Window.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/PlayerNews.h"
#include "systems/recorder/Recorder.h"
#include <ctime>

REGISTER(SaveGameService, c) {}

namespace {
const Folder& player() { return Program::current->settings.files.player; }
// The run's index among the three files of a slot: 0 is the mine as it is now, 1 the mine at the start of the
// run.
constexpr size_t RUN_FILE = 2;
constexpr int READABLE_SLOT = 99; // testers find unencrypted copies under this number

std::string timeText() {
    std::time_t now = std::time(nullptr);
    // tm_year counts from 1900 and tm_mon from 0, hence the additions. Nothing is padded, so 09:05
    // ends in 9_5.
    std::tm local{};
    localtime_r(&now, &local);
    return formatted("%s_%s_%s_%s_%s", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour,
                     local.tm_min);
}
} // namespace

// Closing the window saves the run, as quitting in the menu does.
void SaveGameService::onReady() {
    tutorials = SharedRecord(player(), std::string(TUTORIALS_FILE));
    Window& window = Program::current->room<Window>();
    window.closeAsked.connect(this, [this] {
        // Immediate, as a scheduled save would need a later frame. During a wave canSave refuses,
        // and the files of the last save stay as they are.
        saveRollingSavegame(true);
        PlayerNews->sayGoodbye();
        Program::current->quit();
    });
}

// Each folder keeps its object, as SaveSlots remembers whether it has moved the older slots up: a
// fresh object for each save would move them again, until all slots held the present run. The
// first call for a folder also finishes or clears what a killed program left there.
SaveSlots& SaveGameService::runs(const std::string& folder) {
    if (auto known = slots.find(folder); known != slots.end()) return known->second;
    std::string name = folder + "/savegame_%d";
    return slots
        .emplace(folder, SaveSlots(player(),
                                   {name + "_map" + MapData::FILE_ENDING,
                                    name + "_map_replay" + MapData::FILE_ENDING, name + ".json"},
                                   SaveSlots::Spares::Others))
        .first->second;
}
std::string SaveGameService::getRunFolder() const {
    return Network->multiplayerMode == OFFLINE_SINGLEPLAYER ? SINGLEPLAYER_FOLDER : MULTIPLAYER_FOLDER;
}

// ---- when to save ----

bool SaveGameService::canSave() {
    RunStage* stage = Level->stage;
    bool goesOn = stage && stage->isLevelBuilt && StageManager->isInLevel() && !stage->stageEnding;
    return goesOn && Network->isServer() && !GameWorld->gameover && !GameWorld->won && !GameWorld->lost &&
           !SaveGame->currentLoadingSavegame && std::ranges::none_of(Level->teams, [](auto& team) {
               return bool(Data->ofOr(team, ".monsters.wavepresent", false));
           });
}

void SaveGameService::saveRollingSavegame(bool immediate) { saveGame(getRunFolder(), 0, immediate); }
void SaveGameService::saveGame(const std::string& folder, int slot, bool immediate) {
    // Only one request can wait: a newer one replaces its folder and slot. An immediate request
    // that canSave refuses is dropped, while one already waiting stays.
    if (!immediate)
        scheduledFolder = folder, scheduledSlot = slot;
    else if (canSave())
        write(folder, slot);
}

void SaveGameService::frame(double dt) {
    constexpr double SECONDS_BETWEEN_CHECKS = 0.5, SECONDS_AFTER_FAILURE = 10;
    if (isRunBeginning() && canSave()) {
        knownRun = GameWorld->runId;
        saveRollingSavegame();
    }
    // Must come before the progress below: a new run scheduled just above is handled here, before
    // progress that may record its gadget as used.
    saveScheduledRun();
    // The countdown starts once progress has been read. It goes on below zero while a run is
    // beginning, so the check then comes without further delay.
    if (!hasReadProgress || (untilNextLook -= dt) > 0 || isRunBeginning()) return;
    progressAsked();
    // progressAsked comes first so that the hall's additions take part in this comparison. Equal
    // text costs no write, and a failed write is tried again after 10 seconds instead of 0.5.
    bool isSaved = progressText() == writtenProgress || saveRollingMetaState();
    untilNextLook = isSaved ? SECONDS_BETWEEN_CHECKS : SECONDS_AFTER_FAILURE;
}

// True until the first save of a new run. Progress may not be saved before: it says that a kept gadget was
// used, and the gadget would be lost if players couldn't continue this run.
bool SaveGameService::isRunBeginning() const {
    return Network->isServer() && (StageManager->isInLanding() || StageManager->isInLevel()) &&
           !GameWorld->gameover && GameWorld->runId != knownRun;
}

void SaveGameService::saveScheduledRun() {
    if (scheduledFolder.empty()) return;
    RunStage* stage = Level->stage;
    // In these states the request is forgotten. Otherwise, for example during a wave, it stays and
    // is looked at again in the next frame.
    if (!stage || stage->stageEnding || !StageManager->isInLevel() || GameWorld->gameover)
        scheduledFolder.clear();
    else if (canSave())
        write(std::exchange(scheduledFolder, ""), scheduledSlot);
}

// ---- writing and deleting runs ----

void SaveGameService::write(const std::string& folder, int slot) {
    if (!allowSaving) return Logger->info("not saving game as saving is not allowed");
    bool alone = Network->multiplayerMode == OFFLINE_SINGLEPLAYER;
    // The folder may have been chosen in an earlier frame, but the mode is read now. A save
    // scheduled for "singleplayer" is refused if a session has opened since. Another folder is
    // refused only when offline in devMode.
    if (folder == SINGLEPLAYER_FOLDER ? !alone : alone && GameWorld->devMode) {
        const std::string fault = "failed to save because save folder and multiplayer mode were mismatched";
        Logger->error(fault, "_saveGame",
                      Dict{{"loadout", Level->loadout->serialize()},
                           {"MultiplayerMode", Network->multiplayerMode},
                           {"RunStarted", GameWorld->runStarted},
                           {"SaveFolder", folder},
                           {"StageName", StageManager->currentStage->name()}});
        return Network->closeSession(fault);
    }
    Dict run{{"version", SAVE_VERSION}};
    run.merge(Level->stage->saveRun());
    std::string text = toJson(run);
    player().makeFolder(folder); // each time: an earlier attempt may have failed
    // The writers follow the order of the names in runs(), and FAULTS is indexed in the same
    // order. The JSON file must stay last, because its existence makes the slot count as present.
    // Without a recorded mine from the start, an empty one is packed.
    auto fault = runs(folder).write(
        slot, {[](auto& path) { return player().writeBytes(path, Level->mine()->pack()); },
               [](auto& path) {
                   return player().writeBytes(path, Recorder->initialMapData.value_or(MapData()).pack());
               },
               [&](auto& path) { return writeSealed(player(), path, text, phrase); }});
    isKept = !fault;
    if (fault) notSaved();
    constexpr const char* FAULTS[] = {"failed to save tiledata", "failed to save replay tiledata",
                                      "failed to open encrypted save file"};
    if (fault)
        Logger->error(FAULTS[fault.file], "GameWorld.saveGame",
                      Dict{{"error", fault.error.message()}, {"file", runs(folder).path(slot, fault.file)}});
    else
        for (auto part : {"game", "map"}) Logger->info(formatted("saved %s state for save %d", part, slot));
}

void SaveGameService::deleteAutosave(std::string folder) {
    if (!saveRollingMetaState()) return; // keep the run, as its rewards weren't saved
    if (folder.empty()) folder = getRunFolder();
    if (auto error = runs(folder).removeAll())
        Logger->error("failed to delete the saved run", "SaveGame.delete_autosave", error.message());
}

// ---- reading runs ----

// Plain JSON is accepted too, so that developers can edit a run.
Dict SaveGameService::readAndParseSaveFile(const std::string& folder, int slot) {
    std::string path = runs(folder).path(slot, RUN_FILE);
    Unsealed sealed = readSealed(player(), path, phrase);
    std::string text = sealed.fault == SealFault::None ? sealed.text : player().readText(path).value_or("");
    if (text.empty()) return {};
    // Slot 99 lies beyond those that present() lists and the 14 that SaveSlots tidies when it is
    // constructed, so this copy neither counts as a saved run nor gets cleared.
    if (GameWorld->qaOptions) player().writeText(runs(folder).path(READABLE_SLOT, RUN_FILE), text);
    TextFault fault;
    Value run = fromJson(text, &fault);
    if (fault.code) {
        Logger->info(formatted("Error parsing JSON save file. Error code %d", fault.code));
        Logger->info(formatted("Line %d, error message: %s", fault.line, fault.message));
    }
    return run.dict();
}

// Unreadable files stay where they are: the player may still repair them.
void SaveGameService::putAsideUnsupportedRuns() {
    for (auto folder : {SINGLEPLAYER_FOLDER, MULTIPLAYER_FOLDER})
        for (int slot : runs(folder).present()) {
            Dict run = readAndParseSaveFile(folder, slot);
            if (run.empty() || run.get("version") == SAVE_VERSION) continue;
            Logger->warn("Migration: Unsupported autosave detected, creating backup and deleting");
            // The JSON file of slot 0 becomes savegame_0_backup_ plus the time and .json, which no
            // slot's name matches. present() returned its own list, so renaming doesn't disturb
            // the loop.
            runs(folder).putAside(slot, timeText());
        }
}
