// Keeps the Tarrows the same on all machines while players join, leave and return.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/ui/Translations.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "stages/level/LevelTarrowSpawner.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/PlayerNews.h"

// ---- on the host ----

Vec2 LevelStage::getRandomTarrowStartPosition(const std::string& teamId) {
    Kolv* kolv = Level->getKolv(teamId);
    if (!kolv) return {};
    Vec2 place = kolv->getTarrowPosition();
    bool hasCompany = std::ranges::count(Lobby->members, teamId, [](auto& member) {
                          return Utils::decodeTeamId(member->teamId);
                      }) > 1;
    return hasCompany ? place + Vec2(1, 1).rotated(Program::current->random.real(-PI, PI)) * 10 : place;
}

// Tarrows that walk start on the floor inside the Kolv, in turn right and left of the shaft. Each pair stands
// a little farther out.
static Vec2 placeOnFloor(const std::string& teamId, int number) {
    constexpr double FIRST_DISTANCE = 22, GAP = 4, FLOOR_Y = -5.1;
    Kolv* kolv = Level->getKolv(teamId);
    double aside = FIRST_DISTANCE + GAP * (number / 2);
    return kolv ? kolv->globalPosition() + Vec2(number % 2 ? -aside : aside, FLOOR_Y) : Vec2();
}

void LevelStage::chooseStarts() {
    std::map<std::string, int> standing; // number of Tarrows placed so far, by team
    for (auto& record : Level->loadout->tarrowTemplates) {
        record->position = traitOf(record->tarrowId, "stands")
                               ? placeOnFloor(record->teamId, standing[record->teamId]++)
                               : getRandomTarrowStartPosition(record->teamId);
    }
}

// Places the Tarrows; in a loaded run each where it was saved. A client does this once the host has sent
// them.
void LevelStage::placeTarrows(bool restartedRun, bool goesOn) {
    if (Network->isClient()) {
        if (waitingSpawnData)
            levelTarrowSpawner->spawnInitial(*std::exchange(waitingSpawnData, std::nullopt));
        return;
    }
    if (!restartedRun && !goesOn) Level->loadout->saveTarrowsToTemplates();
    if (!goesOn) chooseStarts();
    Level->loadout->tarrows.clear();
    spawnMembers();
}

void LevelStage::spawnMembers() {
    for (auto& member : Lobby->members) levelTarrowSpawner->spawn(recordOf(*member));
    if (Lobby->members.empty()) // the level was started without the hall
        for (auto& record : Level->loadout->getLoadoutTarrows())
            levelTarrowSpawner->spawn(record->duplicate());
    tarrowsSpawned = true;
    Tarrows->announceInitialTarrows();
}

// For a player who returns, the record contains the last state of the Tarrow.
std::shared_ptr<LoadoutTarrow> LevelStage::recordOf(const Member& member) {
    auto record = Level->loadout->getLoadoutTarrowByPlayerId(Utils::decodePlayerId(member.playerId));
    record->playerId = Utils::decodePlayerId(member.playerId);
    record->playerName = Utils::getPlayerName(record->playerId, member.peerId, member.deviceId);
    record->deviceId = member.deviceId;
    record->platformId = member.platformUserId;
    record->cloudId = member.cloudId;
    record->peerId = member.peerId;
    return record;
}

void LevelStage::memberAdded(std::shared_ptr<Member> member) {
    if (isLevelBuilt) levelTarrowSpawner->networkSpawn(*recordOf(*member));
}
void LevelStage::memberRemoved(std::shared_ptr<Member> member) {
    levelTarrowSpawner->networkDespawn(member->peerId, member->deviceId);
}

void LevelStage::sendStageSpawnPackets(int peerId) {
    auto send = [this, peerId] {
        auto client = std::ranges::find(Network->clients, peerId, &Client::peerId);
        if (client == Network->clients.end()) return; // the client has left
        (*client)->fullDataSync();
        remote(this, &LevelStage::setStageSpawnData, LevelTarrowSpawner::stageSpawnData()).to(peerId);
    };
    if (isLevelBuilt)
        send();
    else
        levelBuilt.connect(this, send).once();
}

// ---- on a client ----

// Tarrows need the views, which are made with the level: until then the data waits.
void LevelStage::setStageSpawnData(Bytes data) {
    if (areViewportsInitialized)
        levelTarrowSpawner->spawnInitial(data);
    else
        waitingSpawnData = std::move(data);
}

void LevelStage::attemptToStartSync() {
    if (isLevelBuilt && tarrowsSpawned && Network->localConnectionState != LEVEL_STAGE_SYNC)
        Network->updateLocalConnectionState(LEVEL_STAGE_SYNC);
}

// ---- on all machines ----

void LevelStage::tarrowSpawned(Tarrow* tarrow) {
    tarrow->setAuthority(tarrow->peerId);
    tarrow->init();
    bool wasHere = holds(presentPlayerIds, tarrow->playerId);
    if (!wasHere) presentPlayerIds.push_back(tarrow->playerId);
    if (!tarrowInputStarted) return;
    if (tarrow->peerId == Network->peerId()) return startInputOf(tarrow);
    std::string text = translated(wasHere ? "multiplayer.news.back" : "multiplayer.news.joined");
    PlayerNews->told(replaced(text, "{}", tarrow->playerName));
}

// Keeps the Tarrow's place and buffs for the player's return.
void LevelStage::tarrowUnregistered(Tarrow* tarrow) {
    Level->loadout->saveStateToTemplate(*tarrow);
    if (!tarrow->killed) tarrow->kill();
}

// ---- joining a running level, see systems/network/Answers.cpp ----

// Sends a client that joins the running level to the DeviceSelectionStage, where it takes over a free Tarrow.
void LevelStage::invite(const Client& client) {
    Dict claims;
    for (Tarrow* tarrow : Tarrows->getAll())
        claims.set(Utils::getPeerDeviceCompositeKey(tarrow->peerId, tarrow->deviceId), tarrow->playerId);
    auto& loadout = *Level->loadout;
    client.startStage("stages/deviceselection/deviceselection",
                      {claims, loadout.toBytes(), loadout.loadoutTarrowsToBytes(), true,
                       GameWorld->unlocks->serialize(), Dict()});
}
// A saved mine has its chambers and caves only once the run is restored: until then, clients have to wait.
void LevelStage::sendMap(const Client& client) {
    if (!MAP->isMapReady()) return;
    client.setMapData(MAP->getMapData());
    client.setLandmarkData(MAP->getBiomes(), MAP->getChamberPlacements(), MAP->getCavePlacements());
}
void LevelStage::welcome(const Client& client) {
    checkForGroupPause();
    sendStageSpawnPackets(client.peerId);
    sendGadgets(client);
    client.setTileStateData(MAP->getTileStateData());
}
void LevelStage::catchUp(const Client& client) {
    MAP->networkTilesToDestroy(client.peerId);
    // Sends the tiles once more, with all changes since `welcome`.
    client.setTileStateData(MAP->getTileStateData());
    sendGadgets(client);
    remote(this, &LevelStage::setRunTime, GameWorld->runTime).to(client.peerId);
}
void LevelStage::sendGadgets(const Client& client) {
    Dict gadgets;
    for (auto& [teamId, ids] : GameWorld->addedGadgetIds) gadgets.set(teamId, ids);
    client.setGadgets(gadgets);
}
void LevelStage::setRunTime(double time) { GameWorld->runTime = time; }
void LevelStage::remoteSetTileStateData(const Bytes& states) { MAP->setTileStateData(states); }
