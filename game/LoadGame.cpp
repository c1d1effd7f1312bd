// Continues a saved run: first checks everything that may be wrong with the file, then starts the run.
#include "content/map/Map.h"
#include "engine/core/ByteForm.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/input/Input.h"
#include "engine/io/Packing.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/data/DataSynchronizer.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/recorder/Recorder.h"
#include "systems/telemetry/Backend.h"

namespace {
constexpr std::string_view SOURCE = "GameWorld.loadGame";

// False if a value contains an infinite number or nan, also inside a text: saves keep values that JSON
// doesn't know in texts.
bool makesSense(const Value& value) {
    if (value.isText()) {
        auto& text = value.text();
        if (text.find("inf") == text.npos && text.find("nan") == text.npos) return true;
        auto inside = fromText(text);
        return !inside || inside->isText() || isFinite(*inside);
    }
    return std::ranges::all_of(value.list(), makesSense) &&
           std::ranges::all_of(value.dict(), [](auto& entry) { return makesSense(entry.value); });
}
} // namespace

// ---- trying the slots, the newest first ----

Task SaveGameService::loadRollingSavegame(std::string folder) {
    auto present = runs(folder).present();
    if (present.empty()) Logger->error("No valid savegame found");
    for (int slot : present) {
        co_await loadGame(folder, slot);
        if (loadResult == Result::CANCELED) co_return;
        if (loadResult == Result::ALLOW_MULTIPLAYER_ERROR) {
            Network->closeSession("multiplayer.continue.allowmultiplayererror");
            co_return;
        }
        if (loadResult == Result::OK) {
            Logger->info("Loaded save in slot " + std::to_string(slot));
            if (slot != present.front()) StageManager->loadSaveFallbackPopup();
            co_return;
        }
        Logger->error("Failed to load save in slot " + std::to_string(slot));
    }
    StageManager->loadSaveFailed();
    Logger->error("Failed to load any valid savegame.");
}

Task SaveGameService::loadGame(std::string folder, int slot) {
    if (currentLoadingSavegame) {
        Logger->error("Failed to load save game because a save game is already loading.", SOURCE, slot);
        loadResult = Result::FAILED;
        co_return;
    }
    currentLoadingSavegame = true;
    co_await load(folder, slot);
    currentLoadingSavegame = isLocalSave = false;
}

// ---- reading the file ----

std::optional<SaveGameService::Saved> SaveGameService::read(const std::string& folder, int slot) {
    auto fail = [](std::string_view why, const Value& data = {}) {
        Logger->error(why, SOURCE, data);
        return std::nullopt;
    };
    Saved saved{.run = readAndParseSaveFile(folder, slot), .start = std::make_shared<LevelStartData>()};
    const Dict& run = saved.run;
    if (run.empty()) {
        Logger->info("Save data was null. Check for JSON parsing errors.");
        return {};
    }
    if (!run.has("version")) return fail("savegame does not contain a version");
    if (run.get("version") != SAVE_VERSION)
        return fail(formatted("savegame from uncompatible version %s. (Current: %s).", run.get("version"),
                              SAVE_VERSION));
    if (!makesSense(run)) return fail("a number of the save is infinite");
    int mode = run.get("MultiplayerMode", int(OFFLINE_SINGLEPLAYER));
    if (mode < OFFLINE_SINGLEPLAYER || mode > OFFLINE_SPLITSCREEN ||
        (folder == SINGLEPLAYER_FOLDER) != (mode == OFFLINE_SINGLEPLAYER))
        return fail(formatted("Failed to load save because the folder was %s and the multiplayer mode was %d",
                              folder, mode));

    std::optional<MapData> mines[2];
    for (size_t i : {0, 1}) {
        std::string path = runs(folder).path(slot, i);
        auto packed = Program::current->settings.files.player.readBytes(path);
        if (packed) mines[i] = MapData::unpack(*packed);
        if (!mines[i])
            return fail(i == 0 ? "cannot load tile data for save, file is missing"
                               : "cannot load replay tile data for save, file is missing",
                        path);
    }
    saved.mineAtStart = std::move(mines[1]);
    saved.start->tileData = std::make_shared<MapData>(std::move(*mines[0]));
    saved.start->savegame = true;
    auto loadout = saved.start->loadout = Loadout::default_();
    if (auto known = run.find("loadout")) loadout->deserialize(known->dict());
    // A suit that was found in this run may be worn in it, though it is unlocked only at the end of the run.
    auto found = run.get("newSkinsToUnlock").as<Ids>();
    std::map<std::shared_ptr<LoadoutTarrow>, std::string> suits;
    for (auto& tarrow : loadout->tarrowTemplates)
        if (holds(found, tarrow->skinId)) suits[tarrow] = tarrow->skinId;
    // Players keep their Tarrows even if the progress file, which may be older than the run, has them locked.
    auto played = loadout->tarrowTemplates;
    std::erase_if(played, [](auto& tarrow) { return !holds(Data->loadoutTarrows, tarrow->tarrowId); });
    Data->sanitizeLoadout(*loadout);
    loadout->tarrowTemplates = played;
    for (auto& [tarrow, suit] : suits) tarrow->skinId = suit;
    loadout->loadTarrows();
    if (loadout->tarrows.empty() || loadout->kolvs.empty()) return fail("nobody plays in this save");
    return saved;
}

// ---- session and players ----

SaveGameService::Result SaveGameService::openSession(const Dict& run) {
    auto mode = MultiplayerMode(run.get("MultiplayerMode", int(OFFLINE_SINGLEPLAYER)));
    bool isOnline = mode == ONLINE_CROSSPLAY || mode == ONLINE_PLATFORM;
    if (isOnline && !GameWorld->isAllowOnlineMultiplayer()) return Result::ALLOW_MULTIPLAYER_ERROR;
    isLocalSave = mode == OFFLINE_SINGLEPLAYER || mode == OFFLINE_SPLITSCREEN;
    if (isLocalSave || Network->multiplayerMode == mode) // needs no new session
        Network->setMultiplayerMode(mode);
    else if (mode == ONLINE_ENET)
        Network->createEnetHost();
    else if (mode == ONLINE_CROSSPLAY)
        OnlineLobbies->openAgain();
    else if (Platform->canCreatePlatformLobby())
        Platform->createPlatformLobby();
    else
        Network->displayError("no store to host on", "network.error.offline");
    return currentLoadingSavegame ? Result::OK
                                  : Result::CANCELED; // the session failed to open, and the players were told
}

// Each device of this machine gets the Tarrow that it had. Players of other machines get theirs when they
// join.
void SaveGameService::seatPlayers(const Saved& saved) {
    Lobby->resetState();
    auto here = saved.run.get("localPlayers").as<Ids>();
    auto pads = input().pads();
    auto seat = [](const LoadoutTarrow& tarrow, int device) {
        int player = Utils::encodePlayerId(tarrow.playerId);
        Lobby->simpleAdd(device, player);
        Lobby->updateTeamId(player, Utils::encodeTeamId(tarrow.teamId));
    };
    auto& tarrows = saved.start->loadout->tarrows;
    for (auto& tarrow : tarrows) {
        bool hasDevice = tarrow->deviceId <= 0 || std::ranges::count(pads, tarrow->deviceId - 1);
        if (holds(here, tarrow->playerId) && hasDevice) seat(*tarrow, tarrow->deviceId);
    }
    if (Lobby->members.empty()) seat(*tarrows[0], Network->multiplayerMode == OFFLINE_SPLITSCREEN ? 0 : -1);
}

// ---- starting the run ----

// The session may end during any of the waits: `currentLoadingSavegame` is then false, and loading stops.
Task SaveGameService::load(std::string folder, int slot) {
    auto saved = read(folder, slot);
    loadResult = saved ? openSession(saved->run) : Result::FAILED;
    if (loadResult != Result::OK) co_return;
    loadResult = Result::CANCELED; // until the run has started
    const Dict& run = saved->run;
    Level->loadout = saved->start->loadout;
    Level->levelSeed = run.get("levelSeed", Level->levelSeed);
    Lobby->previousPlatformInfo = run.get("platformInfo").dict();
    // If several players shared the host's machine, each needs a device of their own.
    if (run.get("localPlayers").list().size() > 1) Options->enableSplitScreen = true;
    if (Network->multiplayerMode != OFFLINE_SINGLEPLAYER && !tarrowDataLoaded.empty()) {
        tarrowDataLoaded();
        bool isCanceled = co_await continueLoadingSave.next();
        if (isCanceled || !currentLoadingSavegame) co_return;
    } else
        seatPlayers(*saved);
    for (auto& tarrow : Level->loadout->tarrows)
        if (isLocalSave) tarrow->peerId = Network->peerId();

    GameWorld->loadCount = run.get("RunStats").dict().get("team1.loads", 0);
    StageManager->startStage("stages/landing/landing", saved->start);
    for (auto kind : {Stage::Kind::Landing, Stage::Kind::Level}) {
        co_await StageManager->stageStarted.next();
        if (!currentLoadingSavegame || !StageManager->isIn(kind)) co_return;
    }
    co_await nextFrame(); // runs the calls that were deferred while the level was built
    if (!currentLoadingSavegame || !Level->stage) co_return;
    Recorder->initialMapData = std::move(saved->mineAtStart);
    Recorder->deserialize(run.get("Recorder").dict());
    Level->stage->restoreRun(run);
    Data->synchronizer->copyToAll();
    co_await nextFrame();
    if (!currentLoadingSavegame || !Level->stage) co_return;
    GameWorld->savegameLoaded();
    GameWorld->runTime = run.get("RunTime", 0.0);
    GameWorld->runStarted = run.get("RunStarted", true);
    knownRun = GameWorld->runId;
    runs(folder).claim();
    Backend->event("run_continued");
    loadResult = Result::OK;
}
