// Each peer reports its ConnectionState to the others. The host answers a client with the data that it
// needs in this state; the second half of this file is how the client uses the data.
#include "engine/core/ByteForm.h"
#include "engine/io/Packing.h"
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/network/Joining.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

namespace {
constexpr std::string_view STAGES_OF_THE_HOST[] = {
    "stages/client/loading", "stages/loadout/multiplayerloadout", "stages/deviceselection/deviceselection",
    "stages/landing/clientlanding"};
constexpr int64_t LEAST_TICK_CORRECTION = 10; // smaller differences come from the network's delay
constexpr int MOST_REPORTS_PER_SECOND = 20; // of a client's state: the host answers many with all properties

Stage* stage() { return StageManager->currentStage; }
HostingStage* hosting() { return as<HostingStage>(stage()); }
JoiningStage* joining() { return as<JoiningStage>(stage()); }

// Unpacks a dictionary. None if the data is damaged, too large or not a dictionary.
std::optional<Dict> unpacked(int64_t size, const Bytes& packed) {
    auto plain = unpack(packed, size);
    Value content = plain ? fromBytes(*plain) : Value();
    if (!content.isDict() || !isFinite(content)) return {};
    return content.dict();
}
} // namespace

// ---- the states of all peers ----

static bool isState(int64_t number) { return number >= 0 && number < CONNECTION_STATES; }

void NetworkService::updateLocalConnectionState(ConnectionState state) {
    localConnectionState = state;
    if (isServer() || isLetIn) remote(this, &NetworkService::setConnectionState, state).toAll();
}

void NetworkService::setConnectionState(int state) {
    auto client = getClient(net().sender());
    if (!client) return;
    int64_t second = Program::current->milliseconds() / 1000;
    if (std::exchange(client->second, second) != second) client->reports = 0;
    if (++client->reports > MOST_REPORTS_PER_SECOND)
        return net().refuse("a connection state", "too many of them");
    if (std::exchange(client->connectionState, ConnectionState(state)) != state && isServer())
        doWork(*client);
}

void NetworkService::sendStatesTo(const Client& newcomer) {
    std::vector<int64_t> states{HOST, localConnectionState};
    for (auto& client : clients) states.insert(states.end(), {client->peerId, client->connectionState});
    remote(this, &NetworkService::connectStateUpdate, states).to(newcomer.peerId);
}
void NetworkService::connectStateUpdate(std::vector<int64_t> peersAndStates) {
    for (size_t i = 1; i < peersAndStates.size(); i += 2)
        if (!isState(peersAndStates[i])) return net().refuse("connection states", "there are none such");
    for (size_t i = 0; i + 1 < peersAndStates.size(); i += 2)
        for (auto& client : clients)
            if (client->peerId == peersAndStates[i])
                client->connectionState = ConnectionState(peersAndStates[i + 1]);
}

// ---- the host's answers; clients need the parts of an answer in this order ----

void NetworkService::printConnectionState(ConnectionState state) const {
    constexpr std::string_view NAMES[CONNECTION_STATES] = {
        "Connecting",     "Stage Transition", "Loadout Spawn", "Loadout Sync",
        "Level Map Data", "Level Spawn",      "Level Sync",    "Handshake"};
    if (!NAMES[state].empty()) Program::current->log.info(NAMES[state]);
}

void NetworkService::doWork(Client& client) {
    Program::current->log.info("Client Update");
    printConnectionState(client.connectionState);
    int peer = client.peerId;
    switch (client.connectionState) {
    case HANDSHAKE:
    case STAGE_TRANSITION:
    case DEVICE_SELECTION_CLIENT_ONLY: break;

    case CONNECTING:
        Lobby->sendLobbyUpdate();
        client.syncTicks(tickCount);
        client.fullDataSync();
        if (auto host = hosting()) host->invite(client); // unless the host is in the title or loading
        break;

    case LOADOUT_STAGE_SPAWN:
        client.fullDataSync();
        if (StageManager->isInLoadout()) stage()->sendStageSpawnPackets(peer);
        break;
    case DEVICE_SELECTION_STAGE_SPAWN:
        client.fullDataSync();
        if (StageManager->isInDeviceSelection()) stage()->sendStageSpawnPackets(peer);
        break;

    case LEVEL_STAGE_MAP_DATA:
        client.fullDataSync();
        if (auto host = hosting()) return host->sendMap(client);
        // On a fast line a client asks before the host is in its level.
        StageManager->stageStarted
            .connect(this,
                     [this, peer] {
                         for (auto& each : std::vector(clients))
                             if (each->peerId == peer && each->connectionState == LEVEL_STAGE_MAP_DATA)
                                 doWork(*each);
                     })
            .once();
        break;
    case LEVEL_STAGE_SPAWN:
        if (auto host = hosting()) host->welcome(client);
        clientReady(peer);
        break;

    case LOADOUT_STAGE_SYNC:
    case DEVICE_SELECTION_STAGE_SYNC:
    case LEVEL_STAGE_SYNC:
        client.syncTicks(tickCount);
        client.fullDataSync();
        if (auto host = hosting()) host->catchUp(client);
        if (client.connectionState != LEVEL_STAGE_SYNC) break;
        client.setUpgradeData(GameWorld->getUpgradeData());
        client.setChamberIds(GameWorld->getChamberIds());
        if (StageManager->isInResolvedLevel()) client.sessionEnded();
        break;
    }
}

// ---- how a client uses the answers ----

// Changes the stage later, as calls that arrived in the same frame are still meant for the present stage.
void NetworkService::remoteStartStage(std::string name, List data) {
    if (std::ranges::find(STAGES_OF_THE_HOST, name) == std::end(STAGES_OF_THE_HOST))
        return net().refuse("the start of a stage", "no client goes there");
    waitingForLevel.clear(); // drops the calls for the previous level
    later([this, name, data] {
        if (isClient() && !closing) StageManager->startStage(name, StageData(data));
    });
}

void NetworkService::remoteFullDataSync(int64_t size, Bytes packed) {
    if (auto table = unpacked(size, packed))
        Data->replaceAll(*table);
    else
        Program::current->log.error("Invalid data sync received.");
}
void NetworkService::remoteSyncTicks(int64_t ticks) {
    // If the host's count is ahead, this packet was the fastest so far, so its count is the most exact.
    bool isEarlier = ticks > tickCount;
    if (isEarlier || tickCount - ticks > LEAST_TICK_CORRECTION) tickCount = ticks;
}

// ---- the mine and the run, for a stage that waits for them ----

void NetworkService::remoteSetMapData(int64_t size, Bytes packed) {
    auto layers = unpacked(size, packed);
    if (!layers) return net().refuse("map data", "malformed");
    if (auto waiting = joining()) waiting->remoteSetMapData(*layers);
}
void NetworkService::remoteSetLandmarkData(std::vector<std::string> biomes, Dict chamberPlacements,
                                           Dict cavePlacements) {
    auto placements = [](const Dict& dict) {
        Placements all;
        for (auto& [id, cells] : dict) all[id.text()] = cells.as<std::vector<Vec2i>>();
        return all;
    };
    if (auto waiting = joining())
        waiting->remoteSetLandmarkData(biomes, placements(chamberPlacements), placements(cavePlacements));
}
void NetworkService::remoteSetUpgradeData(int64_t size, Bytes packed) {
    auto upgrades = unpacked(size, packed);
    if (!upgrades) return net().refuse("upgrade data", "malformed");
    auto take = [this, upgrades = *upgrades] {
        auto waiting = joining();
        if (!waiting) return;
        waiting->remoteSetUpgradeData(upgrades);
        upgradesSet();
    };
    stage() ? take() : onceLevelIsBuilt(take); // between landing and level there is no stage for a moment
}
void NetworkService::remoteSetChamberIds(Dict chamberIds) {
    for (auto& [coord, id] : chamberIds)
        if (coord.kind() != Value::Kind::Vec2i || !id.isWhole())
            return net().refuse("chamber ids", "malformed");
    GameWorld->setChamberIds(chamberIds);
}
void NetworkService::remoteSetRunStats(Bytes stats) {
    if (!GameWorld->runStatsFromBytes(stats)) return net().refuse("the run's statistics", "malformed");
    statsSet();
}
void NetworkService::remoteRejectDueGameEnd() { closeSession("multiplayer.error.gameresolved"); }

// ---- data that needs a complete level ----

void NetworkService::onceLevelIsBuilt(std::function<void()> call) {
    waitingForLevel.push_back(std::move(call));
    tellLevel();
}
void NetworkService::tellLevel() {
    auto level = as<RunStage>(stage());
    if (!level || !level->isLevelBuilt) return;
    for (auto& call : std::exchange(waitingForLevel, {})) call();
}

void NetworkService::remoteSetTileStateData(Bytes states) {
    onceLevelIsBuilt([states] {
        if (auto level = joining()) level->remoteSetTileStateData(states);
    });
}
// Adds gadgets such as "team1.droneyard". Skips existing ones, as each peer adds those of the loadout itself.
void NetworkService::remoteSetGadgets(Dict gadgetIds) {
    onceLevelIsBuilt([gadgetIds] {
        for (auto& [teamId, ids] : gadgetIds)
            for (auto& id : ids.as<Ids>())
                if (!holds(GameWorld->addedGadgetIds[teamId.text()], id))
                    GameWorld->addUpgrade(id.starts_with("player") ? id : std::string(plainOf(id)),
                                          teamId.text());
    });
}
