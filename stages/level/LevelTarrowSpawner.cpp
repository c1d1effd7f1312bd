#include "stages/level/LevelTarrowSpawner.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"

REGISTER(LevelTarrowSpawner, c) {
    c.remote("spawn_from_bytes", &LevelTarrowSpawner::spawn_from_bytes, FromHost)
        .remote("despawn", &LevelTarrowSpawner::despawn, FromHost);
}

namespace {
constexpr size_t LONG = 255; // a length of two bytes follows
constexpr ConnectionStates WHO_PLAYS{LEVEL_STAGE_SPAWN, LEVEL_STAGE_SYNC};
} // namespace

// ---- for all peers ----

void LevelTarrowSpawner::network_spawn(const LoadoutTarrow& record) {
    Network->rpc_for_states(remote(this, &LevelTarrowSpawner::spawn_from_bytes, record.to_bytes()), WHO_PLAYS,
                            HERE_TOO);
}
void LevelTarrowSpawner::network_despawn(int peerId, int deviceId) {
    Network->rpc_for_states(remote(this, &LevelTarrowSpawner::despawn, peerId, deviceId), WHO_PLAYS,
                            HERE_TOO);
}

Bytes LevelTarrowSpawner::stageSpawnData() {
    PackedByteStream out;
    auto& records = Level->loadout->tarrows;
    out.encode_u8(int64_t(records.size()));
    for (auto& record : records) {
        Bytes bytes = record->to_bytes();
        bool isLong = bytes.size() >= LONG;
        out.encode_u8(int64_t(isLong ? LONG : bytes.size()));
        if (isLong) out.encode_u16(int64_t(bytes.size()));
        for (uint8_t byte : bytes) out.encode_u8(byte);
    }
    return out.data;
}

// All of them or none: half a set would leave a player without a Tarrow, and nobody would know.
void LevelTarrowSpawner::spawn_initial(const Bytes& data) {
    auto in = PackedByteStream::from_bytes(data);
    std::vector<std::shared_ptr<LoadoutTarrow>> records;
    int count = in.decode_u8();
    if (!in.ok()) return Logger->error("no spawn data", "LevelTarrowSpawner.spawn_initial");
    for (int left = count; left > 0; --left) {
        size_t length = size_t(in.decode_u8());
        if (length == LONG) length = size_t(in.decode_u16());
        Bytes bytes = in.slice(length).data;
        records.push_back(bytes.size() == length ? LoadoutTarrow::from_bytes(bytes) : nullptr);
        if (!records.back())
            return Logger->error("damaged spawn data", "LevelTarrowSpawner.spawn_initial",
                                 int64_t(data.size()));
    }
    Level->loadout->tarrows.clear();
    for (auto& record : records) spawn(record);
    hasAll = true;
    initial_spawned();
    Tarrows->initialTarrowsSpawned();
    for (auto& call : std::exchange(early, {})) call();
}

// ---- one of them ----

void LevelTarrowSpawner::spawn_from_bytes(Bytes bytes) {
    if (Network->is_client() && !hasAll) return early.push_back([this, bytes] { spawn_from_bytes(bytes); });
    if (auto record = LoadoutTarrow::from_bytes(bytes))
        spawn(record);
    else
        Logger->error("damaged Tarrow record", "LevelTarrowSpawner.spawn_from_bytes");
}

void LevelTarrowSpawner::spawn(std::shared_ptr<LoadoutTarrow> record) {
    auto tarrow = as<Tarrow>(GameWorld->addUpgrade(record->tarrowId, record->playerId)["tarrow"]);
    if (!tarrow) return Logger->error("no such Tarrow", "LevelTarrowSpawner.spawn", record->tarrowId);
    record->tarrow = tarrow;
    tarrow->techId = record->tarrowId;
    tarrow->peerId = record->peerId;
    tarrow->setPosition(record->position);
    tarrow->deviceId = record->deviceId;
    tarrow->setTeam(record->teamId);
    tarrow->playerId = record->playerId;
    tarrow->updatePlayerName(record->playerName);
    tarrow->setName(record->playerId);
    tarrow->remapColorIdPerPalette = record->remapColorIdPerPalette;
    tarrow->tutorialsActive = record->tutorialsActive;
    tarrow->setSkin(record->skinId, record->colorId);
    for (auto& buff : record->temporaryBuffs) tarrow->temporaryBuffs.push_back(buff);
    Tarrows->registerTarrow(tarrow);
    Level->loadout->tarrows.push_back(record);
    if (Network->is_server()) Data->apply(record->playerId, ".tarrow.zoominmine", 4);
    wearSuits(tarrow);
    spawned(tarrow);
}

// Whoever comes back wears what was bought for the suit, on all machines.
void LevelTarrowSpawner::wearSuits(Tarrow* tarrow) {
    for (auto& id : GameWorld->addedGadgetIds[tarrow->teamId]) {
        size_t dot = id.find('.');
        if (dot == id.npos || id.substr(0, dot) != tarrow->playerId) continue;
        auto bought = GameWorld->upgrades.find(id);
        if (auto scene = bought ? (*bought)->sceneOf(SUIT) : nullptr) tarrow->addAddition(makeScene(*scene));
    }
}

void LevelTarrowSpawner::despawn(int peerId, int deviceId) {
    if (Network->is_client() && !hasAll)
        return early.push_back([this, peerId, deviceId] { despawn(peerId, deviceId); });
    auto& records = Level->loadout->tarrows;
    auto found = std::ranges::find_if(records, [&](auto& record) {
        return record->peerId == peerId && (record->deviceId == -1 || record->deviceId == deviceId);
    });
    if (found == records.end())
        return Logger->warn("nobody plays there", "LevelTarrowSpawner.despawn", List{peerId, deviceId});
    Weak<Tarrow> tarrow = (*found)->tarrow;
    records.erase(found);
    if (tarrow) tarrow_removed(tarrow);
}
