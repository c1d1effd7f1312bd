// Progress from run to run. If all its files are damaged, none is written: the player may still repair them.
#include "engine/io/Json.h"
#include "engine/io/Sealed.h"
#include "engine/io/SharedRecord.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"

namespace {
const Folder& player() { return Program::current->settings.files.player; }

std::string build() { // demo, playtest and exhibition have files of their own
    constexpr const char* NAMES[] = {"full", "demo", "playtest", "exhibition"};
    return NAMES[GameWorld->buildType];
}
std::string unnumbered() { return "savegame4_" + build() + ".json"; } // the file's name before slots existed
std::string ofOldVersion() { return "savegame_" + build() + ".json"; }
} // namespace

SaveSlots& SaveGameService::progress() {
    std::string name = "savegame4_" + build() + "%d.json";
    if (auto known = slots.find(name); known != slots.end()) return known->second;
    return slots.emplace(name, SaveSlots(player(), {name})).first->second;
}

// ---- reading ----

// Reads a progress file. Gives nothing if it is missing or damaged; a damaged one is reported to the player.
Dict SaveGameService::readProgress(const std::string& path) {
    Unsealed file = readSealed(player(), path, phrase);
    if (file.fault == SealFault::Missing) return {};
    Dict state = fromJson(file.text).dict();
    if (state.empty() && file.fault == SealFault::Damaged)
        state = fromJson(readOldSealed(player(), path, phrase).text).dict();
    if (!state.empty()) return state;
    GameWorld->notifyDamagedMetaFile = true;
    Logger->error("failed to read meta state", "SaveGame.loadMetaState", path);
    return {};
}

void SaveGameService::loadRollingMetaState() {
    GameWorld->notifyAllMetaFileDamaged = false;
    hasReadProgress = true;
    auto take = [this](const Dict& state) {
        takeProgress(state);
        writtenProgress = progressText();
    };
    if (GameWorld->resetBetweenRuns) return take({});
    auto present = progress().present();
    for (int slot : present)
        if (Dict state = readProgress(progress().path(slot, 0)); !state.empty()) {
            Logger->info("Loaded meta save in slot " + std::to_string(slot));
            return take(state);
        }
    if (!present.empty()) {
        GameWorld->notifyAllMetaFileDamaged = true;
        return Logger->error("Failed to load any valid meta save.");
    }
    Logger->info("No valid metadata found, checking for slotless file.");
    writtenProgress.clear(); // so that progress from an older file is saved anew
    if (player().exists(unnumbered())) return takeProgress(readProgress(unnumbered()));
    Dict old = readProgress(ofOldVersion());
    if (old.empty()) return take({});
    takeProgress(old);
    Logger->warn("the progress comes from the previous major version");
    GameWorld->upgradeProgressionFrom3To4();
    GameWorld->sanitizeMetaState();
}

// An empty state gives a new player: only what everybody has is unlocked.
void SaveGameService::takeProgress(const Dict& state) {
    Progress read;
    read.deserialize(state);
    static_cast<Progress&>(*GameWorld.get()) = std::move(read);
    GameWorld->ownCustomSettings.clear();
    openChoices.clear();
    Ids ofOldFile; // older files contain a single choice
    for (auto& entry : state.get("openChoice").list())
        entry.isList() ? openChoices.push_back(entry.as<Ids>()) : ofOldFile.push_back(entry.text());
    if (!ofOldFile.empty()) openChoices.push_back(ofOldFile);
    if (GameWorld->isUnlocked("world-modifiers"))
        for (auto& id : Data->RUN_MODIFIERS)
            if (!holds(GameWorld->unlockedRunModifiers, id)) GameWorld->unlockedRunModifiers.push_back(id);
    GameWorld->grantContent();
    std::erase(GameWorld->unlockedElements, Const::MODE_PRESTIGE_COBALT);
    if (GameWorld->buildType == Const::PLAYTEST) GameWorld->unlockEverything();
    GameWorld->sanitizeMetaState();
    Level->loadout = Loadout::empty();
    if (auto last = GameWorld->getLastLoadoutsByMode("last")) Level->loadout->deserialize(last->serialize());
}

// ---- writing ----

// A client saves its own custom orders, not those that the host sent for this run.
std::string SaveGameService::progressText() const {
    Progress own = *GameWorld.get();
    own.deserializeCustomSettings(GameWorld->ownCustomSettings);
    Dict state = own.serialize();
    state.set("openChoice", openChoices);
    return toJson(state, JsonLook::Indented);
}

bool SaveGameService::saveRollingMetaState() {
    if (GameWorld->notifyAllMetaFileDamaged) return false;
    progressAsked();
    std::string text = progressText();
    if (text == writtenProgress && progress().has(0)) return true;
    // Another program of the same player may have saved meanwhile.
    auto joined = [&] {
        Dict others = fromJson(readSealed(player(), progress().path(0, 0), phrase).text).dict();
        Dict before = fromJson(writtenProgress).dict();
        return others.empty() || before.empty()
                   ? text
                   : toJson(joinedChanges(before, fromJson(text).dict(), others), JsonLook::Indented);
    };
    auto fault =
        progress().write(0, {[&](auto& path) { return writeSealed(player(), path, joined(), phrase); }});
    if (fault) {
        Logger->error("Failed to save meta state with error code " + std::to_string(fault.error.value()),
                      "SaveGame.persistMetaState");
        if (std::exchange(isProgressKept, false)) notSaved();
        return false;
    }
    writtenProgress = text;
    isProgressKept = true;
    if (GameWorld->qaOptions) player().writeText("readable_" + progress().path(0, 0), text);
    return true;
}

// Also renames the files of older versions: the game reads them if there are no newer ones, and the deleted
// progress would return.
void SaveGameService::deleteAllMetaState() {
    if (auto error = progress().removeAll())
        return Logger->error("Failed to delete savegame: " + progress().path(0, 0), "", error.message());
    for (auto& name : {unnumbered(), ofOldVersion()})
        if (player().exists(name)) player().move(name, "replaced_" + name);
    Logger->info("Deleted savegame: " + progress().path(0, 0));
}

// ---- tutorials ----

void SaveGameService::loadTutorialStages() {
    Dict stages = tutorials.read();
    if (stages.empty()) return;
    GameWorld->tutorialStages.clear();
    for (auto& [id, stage] : stages) GameWorld->tutorialStages[id.text()] = stage.as<int>();
}

void SaveGameService::persistTutorialStages() {
    Dict stages;
    for (auto& [id, stage] : GameWorld->tutorialStages) stages.set(id, stage);
    if (auto fault = tutorials.write(stages))
        Logger->error("Failed to save tutorials file with error code " + std::to_string(fault.value()),
                      "GameWorld.persistTutorialStages");
}
