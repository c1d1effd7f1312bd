/*
 * Creates, replaces and removes Tarrows on the host and its clients through the same remote calls.
 * The host sends records as bytes; a receiving peer parses them and queues the work in `early`,
 * while a joining client gets the whole list, kept in `set`. takeTurns() carries out both, the
 * list before the queue, once the needed properties are there, so queued calls keep the order of
 * their arrival. The records of spawned Tarrows are in Level->loadout->tarrows, which present()
 * extends and stageSpawnData() reads.
 */
#include "content/tarrow/TarrowSpawner.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "engine/input/InputEvent.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"

REGISTER(TarrowSpawner, c) {
    c.remote("spawn_from_bytes", &TarrowSpawner::spawnFromBytes, FromHost)
        .remote("replace_player_id", &TarrowSpawner::replacePlayerId, FromHost)
        .remote("despawn", &TarrowSpawner::despawn, FromHost)
        .remote("spawn_initial", &TarrowSpawner::spawnInitial, FromHost);
}

namespace {
// In packets one byte holds the length of a Tarrow's record. If the byte has this value, the real length
// follows in two more bytes.
constexpr size_t LONG_RECORD_BYTES = 255;

UpgradeRecord kindOf(const LoadoutTarrow& record) { return Data->find(Data->gadgets, record.tarrowId); }
// The first property that this kind of Tarrow needs. The host sends all its properties together, so if this
// one has arrived, all have.
std::string firstPropertyOf(const LoadoutTarrow& record) {
    // A playerId "p1" and a first key "speed" give "p1.speed". An unknown kind gives "", which
    // counts as known, so it doesn't block the queue; create() reports it later.
    auto kind = kindOf(record);
    return kind && !kind->propertychanges.empty() ? record.playerId + "." + kind->propertychanges.front().key
                                                  : "";
}
bool isKnown(const std::string& property) {
    return Network->isServer() || property.empty() || Data->has(property);
}
} // namespace

// ---- calls for all peers ----

void TarrowSpawner::networkSpawn(const LoadoutTarrow& record) {
    // HERE_TOO makes the host spawn in the same way, from a record read back out of the bytes.
    Network->rpcForStates(remote(this, &TarrowSpawner::spawnFromBytes, record.toBytes()),
                          getConnectionStates(), HERE_TOO);
}
void TarrowSpawner::networkReplacePlayerId(const LoadoutTarrow& record, const std::string& oldPlayerId) {
    Network->rpcForStates(remote(this, &TarrowSpawner::replacePlayerId, record.toBytes(), oldPlayerId),
                          getConnectionStates(), HERE_TOO);
}
void TarrowSpawner::networkDespawn(int peerId, int deviceId) {
    Network->rpcForStates(remote(this, &TarrowSpawner::despawn, peerId, deviceId), getConnectionStates(),
                          HERE_TOO);
}

Bytes TarrowSpawner::stageSpawnData() {
    PackedByteStream out;
    auto& records = Level->loadout->tarrows;
    out.encodeU8(int64_t(records.size()));
    for (auto& record : records) {
        Bytes bytes = record->toBytes();
        // A record of 40 bytes is written as 40 and its bytes, one of 300 as 255, 300 and its
        // bytes. Exactly 255 takes the long form, too, since the reader takes that value for the
        // mark.
        bool isLong = bytes.size() >= LONG_RECORD_BYTES;
        out.encodeU8(int64_t(isLong ? LONG_RECORD_BYTES : bytes.size()));
        if (isLong) out.encodeU16(int64_t(bytes.size()));
        for (uint8_t byte : bytes) out.encodeU8(byte);
    }
    return out.data;
}

// Creates all Tarrows. Damaged data creates none: if only some were missing, nobody would notice.
void TarrowSpawner::spawnInitial(Bytes data) {
    // The host may send the list twice. The second time all Tarrows exist.
    if (hasAll) return;
    auto in = PackedByteStream::fromBytes(data);
    std::vector<std::shared_ptr<LoadoutTarrow>> records;
    int count = in.decodeU8();
    if (!in.ok()) return Logger->error("no spawn data", "TarrowSpawner.spawn_initial");
    for (int left = count; left > 0; --left) {
        size_t length = size_t(in.decodeU8());
        if (length == LONG_RECORD_BYTES) length = size_t(in.decodeU16());
        Bytes bytes = in.slice(length).data;
        // Fewer bytes than announced mean that the data ended early. `set` is filled only after
        // the loop, so an error here changes nothing on this peer.
        records.push_back(bytes.size() == length ? LoadoutTarrow::fromBytes(bytes) : nullptr);
        if (!records.back())
            return Logger->error("damaged spawn data", "TarrowSpawner.spawn_initial", int64_t(data.size()));
    }
    set = std::move(records);
    takeTurns();
}

// ---- calls run in their order, once the properties that they need have arrived ----

void TarrowSpawner::inTurn(const std::string& property, std::function<void()> call) {
    // Even a call that could run at once is queued, or it would overtake those that wait.
    early.push_back({property, std::move(call)});
    takeTurns();
}
void TarrowSpawner::takeTurns() {
    if (set && std::ranges::all_of(*set, [](auto& record) { return isKnown(firstPropertyOf(*record)); })) {
        // Emptied before the first spawn, so that a takeTurns() called meanwhile can't spawn the
        // list again.
        auto records = *std::exchange(set, std::nullopt);
        // spawn() adds each record through present(), so any entries left here would be listed
        // twice.
        Level->loadout->tarrows.clear();
        for (auto& record : records) spawn(record);
        hasAll = true;
        initialSpawned();
        Tarrows->announceInitialTarrows();
    }
    // Only the front is tested: while the spawn of a Tarrow waits for its properties, its despawn,
    // which needs none, waits behind it. Run first, it would find nobody, and the Tarrow would
    // then stay.
    while (!early.empty() && (hasAll || Network->isServer()) && isKnown(early.front().property)) {
        // Taken off the queue before it runs: if the call leads back here, it would otherwise
        // start a second time.
        auto call = std::move(early.front().call);
        early.pop_front();
        call();
    }
}
void TarrowSpawner::physicsStep(double) {
    // Asks in each step, as nothing here is told when properties arrive.
    if (set || !early.empty()) takeTurns();
}

void TarrowSpawner::spawnFromBytes(Bytes bytes) {
    auto record = LoadoutTarrow::fromBytes(bytes);
    if (!record) return Logger->error("damaged Tarrow record", "TarrowSpawner.spawn_from_bytes");
    inTurn(firstPropertyOf(*record), [this, record] { spawn(record); });
}
void TarrowSpawner::replacePlayerId(Bytes bytes, std::string oldPlayerId) {
    auto record = LoadoutTarrow::fromBytes(bytes);
    if (!record) return Logger->error("damaged Tarrow record", "TarrowSpawner.replace_player_id");
    inTurn(firstPropertyOf(*record), [this, record, oldPlayerId] { replace(record, oldPlayerId); });
}

// ---- a single Tarrow ----

Tarrow* TarrowSpawner::create(const LoadoutTarrow& record) {
    auto kind = kindOf(record);
    auto scene = kind ? kind->sceneOf("tarrow") : nullptr;
    Tarrow* tarrow = scene && sceneExists(*scene)
                         ? as<Tarrow>(GameWorld->addUpgrade(record.tarrowId, record.playerId)["tarrow"])
                         : nullptr;
    if (!tarrow) Logger->error("no such Tarrow", "TarrowSpawner.spawn", record.tarrowId);
    return tarrow;
}

void TarrowSpawner::present(Tarrow* tarrow, std::shared_ptr<LoadoutTarrow> record) {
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
    Level->loadout->tarrows.push_back(std::move(record));
}

void TarrowSpawner::spawn(std::shared_ptr<LoadoutTarrow> record) {
    Tarrow* tarrow = create(*record);
    if (!tarrow) return;
    present(tarrow, record);
    Tarrows->registerTarrow(tarrow);
    dress(tarrow);
    spawned(tarrow);
}

void TarrowSpawner::replace(std::shared_ptr<LoadoutTarrow> record, const std::string& oldPlayerId) {
    auto& records = Level->loadout->tarrows;
    auto former = std::ranges::find(records, oldPlayerId, &LoadoutTarrow::playerId);
    Weak<Tarrow> old = former == records.end() ? Weak<Tarrow>() : (*former)->tarrow;
    if (!old) return Logger->warn("nobody plays there", "TarrowSpawner.replace", oldPlayerId);
    // Created before anything is changed, so a failure leaves the old Tarrow and its record in
    // place.
    Tarrow* tarrow = create(*record);
    if (!tarrow) return;
    // Searches again, since `former` would be invalid if create() had changed the list.
    records.erase(std::ranges::find(records, oldPlayerId, &LoadoutTarrow::playerId));
    old->setName(old->name() + "-former"); // the new Tarrow gets this name
    old->synchronizer->paused = true;
    // present() places the Tarrow by its record, so the place of this peer's old Tarrow has to be
    // entered first. It overrides the position that was sent.
    record->position = old->position();
    present(tarrow, record);
    Tarrows->replaceTarrow(tarrow, old);
    dress(tarrow);
    tarrowReplaced(tarrow, old);
    spawned(tarrow);
}

void TarrowSpawner::despawn(int peerId, int deviceId) {
    inTurn("", [this, peerId, deviceId] { remove(peerId, deviceId); });
}
void TarrowSpawner::remove(int peerId, int deviceId) {
    auto& records = Level->loadout->tarrows;
    auto recordFor = [&](int device) {
        return std::ranges::find_if(
            records, [&](auto& record) { return record->peerId == peerId && record->deviceId == device; });
    };
    auto found = recordFor(deviceId);
    // For peer 3 and device 1, the record with exactly these is preferred; one of peer 3 with
    // ANY_DEVICE serves only if that is missing.
    if (found == records.end()) found = recordFor(ANY_DEVICE);
    if (found == records.end())
        return Logger->warn("nobody plays there", "TarrowSpawner.despawn", List{peerId, deviceId});
    // Copied out before erase() makes `found` invalid. The Tarrow may be gone already; then its
    // record is removed without a signal.
    Weak<Tarrow> tarrow = (*found)->tarrow;
    records.erase(found);
    if (tarrow) tarrowRemoved(tarrow);
}
