// Each peer reports its ConnectionState to the others. The host answers a client with the data needed there;
// the second half of this file is how the client uses it.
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
constexpr int MOST_REPORTS_PER_SECOND = 20;   // the host answers each with a copy of all properties

Stage* stage() { return StageManager->currentStage; }
HostingStage* hosting() { return as<HostingStage>(stage()); }
JoiningStage* joining() { return as<JoiningStage>(stage()); }

// Unpacks a dictionary. None if the data is damaged, too large or something else.
std::optional<Dict> unpacked(int64_t size, const Bytes& packed) {
    auto plain = unpack(packed, size);
    Value content = plain ? fromBytes(*plain) : Value();
    if (!content.isDict() || !isFinite(content)) return {};
    return content.dict();
}
} // namespace

// ---- the states of all peers ----

static bool isState(int64_t number) { return number >= 0 && number < CONNECTION_STATES; }

void NetworkService::update_local_connection_state(ConnectionState state) {
    local_connection_state = state;
    if (is_server() || isLetIn) remote(this, &NetworkService::set_connection_state, state).toAll();
}

void NetworkService::set_connection_state(int state) {
    auto client = get_client(net().sender());
    if (!client) return;
    int64_t second = Program::current->milliseconds() / 1000;
    if (std::exchange(client->second, second) != second) client->reports = 0;
    if (++client->reports > MOST_REPORTS_PER_SECOND)
        return net().refuse("a connection state", "too many of them");
    if (std::exchange(client->connection_state, ConnectionState(state)) != state && is_server())
        do_work(*client);
}

void NetworkService::sendStatesTo(const Client& newcomer) {
    std::vector<int64_t> states{HOST, local_connection_state};
    for (auto& client : clients) states.insert(states.end(), {client->peer_id, client->connection_state});
    remote(this, &NetworkService::connect_state_update, states).to(newcomer.peer_id);
}
void NetworkService::connect_state_update(std::vector<int64_t> peersAndStates) {
    for (size_t i = 1; i < peersAndStates.size(); i += 2)
        if (!isState(peersAndStates[i])) return net().refuse("connection states", "there are none such");
    for (size_t i = 0; i + 1 < peersAndStates.size(); i += 2)
        for (auto& client : clients)
            if (client->peer_id == peersAndStates[i])
                client->connection_state = ConnectionState(peersAndStates[i + 1]);
}

// ---- the host answers, in this order ----

void NetworkService::print_connection_state(ConnectionState state) const {
    constexpr std::string_view NAMES[CONNECTION_STATES] = {
        "Connecting",     "Stage Transition", "Loadout Spawn", "Loadout Sync",
        "Level Map Data", "Level Spawn",      "Level Sync",    "Handshake"};
    if (!NAMES[state].empty()) Program::current->log.info(NAMES[state]);
}

void NetworkService::do_work(Client& client) {
    Program::current->log.info("Client Update");
    print_connection_state(client.connection_state);
    int peer = client.peer_id;
    switch (client.connection_state) {
    case HANDSHAKE:
    case STAGE_TRANSITION:
    case DEVICE_SELECTION_CLIENT_ONLY: break;

    case CONNECTING:
        Lobby->send_lobby_update();
        client.sync_ticks(tick_count);
        client.full_data_sync();
        if (auto host = hosting()) host->invite(client); // unless the host is in the title or loading
        break;

    case LOADOUT_STAGE_SPAWN:
        client.full_data_sync();
        if (StageManager->isInLoadout()) stage()->sendStageSpawnPackets(peer);
        break;
    case DEVICE_SELECTION_STAGE_SPAWN:
        client.full_data_sync();
        if (StageManager->isInDeviceSelection()) stage()->sendStageSpawnPackets(peer);
        break;

    case LEVEL_STAGE_MAP_DATA:
        client.full_data_sync();
        if (auto host = hosting()) host->sendMap(client);
        break;
    case LEVEL_STAGE_SPAWN:
        if (auto host = hosting()) host->welcome(client);
        client_ready(peer);
        break;

    case LOADOUT_STAGE_SYNC:
    case DEVICE_SELECTION_STAGE_SYNC:
    case LEVEL_STAGE_SYNC:
        client.sync_ticks(tick_count);
        client.full_data_sync();
        if (auto host = hosting()) host->catchUp(client);
        if (client.connection_state != LEVEL_STAGE_SYNC) break;
        client.set_upgrade_data(GameWorld->getUpgradeData());
        client.set_chamber_ids(GameWorld->getChamberIds());
        if (StageManager->isInResolvedLevel()) client.session_ended();
        break;
    }
}

// ---- how a client uses the answers ----

// Changes the stage later: calls that arrived in the same frame are still for the present one.
void NetworkService::remote_start_stage(std::string name, List data) {
    if (std::ranges::find(STAGES_OF_THE_HOST, name) == std::end(STAGES_OF_THE_HOST))
        return net().refuse("the start of a stage", "no client goes there");
    waitingForLevel.clear(); // drops the calls for the last level
    later([this, name, data] {
        if (is_client()) StageManager->startStage(name, StageData(data));
    });
}

void NetworkService::remote_full_data_sync(int64_t size, Bytes packed) {
    if (auto table = unpacked(size, packed))
        Data->replaceAll(*table);
    else
        Program::current->log.error("Invalid data sync received.");
}
void NetworkService::remote_sync_ticks(int64_t ticks) {
    // This packet was the fastest so far, so its count is the nearest to the host's.
    bool isEarlier = ticks > tick_count;
    if (isEarlier || tick_count - ticks > LEAST_TICK_CORRECTION) tick_count = ticks;
}

// ---- the mine and the run, for a stage that waits for them ----

void NetworkService::remote_set_map_data(int64_t size, Bytes packed) {
    auto layers = unpacked(size, packed);
    if (!layers) return net().refuse("map data", "malformed");
    if (auto waiting = joining()) waiting->remote_set_map_data(*layers);
}
void NetworkService::remote_set_landmark_data(std::vector<std::string> biomes, Dict chamberPlacements,
                                              Dict cavePlacements) {
    auto placements = [](const Dict& dict) {
        Placements all;
        for (auto& [id, cells] : dict) all[id.text()] = cells.as<std::vector<Vec2i>>();
        return all;
    };
    if (auto waiting = joining())
        waiting->remote_set_landmark_data(biomes, placements(chamberPlacements), placements(cavePlacements));
}
void NetworkService::remote_set_upgrade_data(int64_t size, Bytes packed) {
    auto upgrades = unpacked(size, packed);
    if (!upgrades) return net().refuse("upgrade data", "malformed");
    auto take = [this, upgrades = *upgrades] {
        auto waiting = joining();
        if (!waiting) return;
        waiting->remote_set_upgrade_data(upgrades);
        upgrades_set();
    };
    stage() ? take() : onceLevelIsBuilt(take); // between landing and level there is no stage for a moment
}
void NetworkService::remote_set_chamber_ids(Dict chamberIds) {
    for (auto& [coord, id] : chamberIds)
        if (coord.kind() != Value::Kind::Vec2i || !id.isWhole())
            return net().refuse("chamber ids", "malformed");
    GameWorld->setChamberIds(chamberIds);
}
void NetworkService::remote_set_run_stats(Bytes stats) {
    if (!GameWorld->run_stats_from_bytes(stats)) return net().refuse("the run's statistics", "malformed");
    stats_set();
}
void NetworkService::remote_reject_due_game_end() { close_session("multiplayer.error.gameresolved"); }

// ---- data that needs a complete level ----

void NetworkService::onceLevelIsBuilt(std::function<void()> call) {
    waitingForLevel.push_back(std::move(call));
    tellLevel();
}
void NetworkService::tellLevel() {
    auto level = as<RunStage>(stage());
    if (!level || !level->is_level_built) return;
    for (auto& call : std::exchange(waitingForLevel, {})) call();
}

void NetworkService::remote_set_tile_state_data(Bytes states) {
    onceLevelIsBuilt([states] {
        if (auto level = joining()) level->remote_set_tile_state_data(states);
    });
}
// Adds gadgets such as "team1.droneyard". Skips existing ones, as each peer adds those of the loadout itself.
void NetworkService::remote_set_gadgets(Dict gadgetIds) {
    onceLevelIsBuilt([gadgetIds] {
        for (auto& [teamId, ids] : gadgetIds)
            for (auto& id : ids.as<Ids>())
                if (!holds(GameWorld->addedGadgetIds[teamId.text()], id))
                    GameWorld->addUpgrade(id.starts_with("player") ? id : std::string(plainOf(id)),
                                          teamId.text());
    });
}
