/*
 * Answers the game's platform calls on a desktop with files and memory. `init` loads the player's
 * id and the record of achievements and statistics; later changes touch only `achieved` and
 * `stats` until `storeStats` writes both. Online calls go to the cloud and lobby services, or are
 * answered at once with a signal of Platform.
 */
#include "systems/platform/PlatformFacadeDummy.h"
#include "engine/io/Json.h"
#include "engine/io/System.h"
#include "game/GameWorld.h"
#include "systems/UtilsOS.h"
#include "systems/logger/Logger.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/telemetry/Backend.h"

REGISTER(PlatformFacadeDummy, c) {}

namespace {
const Folder& folder() { return Program::current->settings.files.player; }
// A file that can't be read gives an empty record, so callers need no separate case for a first
// start.
Dict readRecord(const std::string& file) {
    auto text = folder().readText(file);
    return text ? fromJson(*text).dict() : Dict();
}
} // namespace

// For trials on one machine, `./play --client` has a player id and achievements of its own.
void PlatformFacadeDummy::init() {
    std::string window = UtilsOS::hasStartupArgument("--client") ? "1" : "0";
    readUserId("platform-id-" + window + ".txt");
    progress = SharedRecord(folder(), "achievements-" + window + ".txt");
    isOpen = true;
    readProgress();
}

// If the id can't be stored, it is valid until the game ends.
void PlatformFacadeDummy::readUserId(const std::string& file) {
    // An id found in the file is kept, so the player stays the same between starts; only an empty
    // one leads to a new random number.
    platformUserId = readRecord(file).get("platform-id").text();
    if (!platformUserId.empty()) return;
    platformUserId = std::to_string(Program::current->random.whole());
    if (auto fault = folder().writeText(file, toJson(Dict{{"platform-id", platformUserId}})))
        Logger->warn("the player's number can't be kept", "PlatformFacadeDummy.init", fault.message());
}

void PlatformFacadeDummy::openWebPage(Id address) { openWebAddress(address); }

// ---- achievements and statistics ----

void PlatformFacadeDummy::readProgress() {
    Dict record = progress.read();
    achieved = record.get("achievements").dict();
    stats = record.get("stats").dict();
}
bool PlatformFacadeDummy::storeStats() {
    // Before `init`, `progress` has no file to write to. That counts as success, not as a failed
    // call.
    if (!isOpen) return true;
    auto fault = progress.write({{"achievements", achieved}, {"stats", stats}});
    if (fault) Logger->warn("achievements can't be kept", "PlatformFacadeDummy.storeStats", fault.message());
    return !fault;
}
Dict PlatformFacadeDummy::getAchievement(Id name) {
    return {{"ret", true}, {"achieved", bool(achieved.get(name))}};
}
bool PlatformFacadeDummy::unlockAchievement(Id name) {
    // The test must come before the entry is set, or no medal would ever be reported. Unlocking
    // the same one again stays silent.
    if (!achieved.get(name)) Platform->medalEarned(name);
    achieved.set(name, true);
    return true;
}
bool PlatformFacadeDummy::setStat(Id name, int64_t value) {
    stats.set(name, value);
    return true;
}
void PlatformFacadeDummy::resetAllStatsAndAchievements() {
    achieved.clear();
    stats.clear();
    storeStats();
}

// ---- online ----

void PlatformFacadeDummy::loginToCloud() {
    // In `devMode` each window logs in with the id from its own file, so `--client` counts as
    // another player.
    CloudServices->loginWithCustomId(GameWorld->devMode ? getUserId() : Backend->playerId, Backend->titleId,
                                     getUsername());
}
void PlatformFacadeDummy::joinLobby(Id connection) { Platform->crossplayLobbyJoined(connection); }

// Answers even without a lobby server, as the search waits for an answer.
void PlatformFacadeDummy::findLobbies() {
    if (OnlineLobbies->isReady())
        OnlineLobbies->find();
    else
        Platform->lobbySearchComplete();
}
