/*
 * Picks the drops worth sending to each client, packs their motion on the host and applies it on
 * the client. On the host, prepareData gathers candidates, and getDeltaData then filters that
 * shared list for one peer by what its players see; setDeltaData reads the same fields in the same
 * order. In the other direction, frame reports camera places, which sightOf uses. A joining peer
 * gets a full list through getInitialData and applies it only when its Tarrows exist. Each writer
 * and its reader have to change together.
 */
#include "content/map/drops/DropSynchronizer.h"
#include "content/drop/Drop.h"
#include "content/map/drops/DropBundle.h"
#include "content/map/drops/DropRecord.h"
#include "content/view/Viewports.h"
#include "engine/core/Text.h"
#include "engine/net/Net.h"
#include "game/CameraBase.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/logger/Logger.h"
#include "systems/network/BitPackedByteStream.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include <algorithm>

REGISTER(DropSynchronizer, c) {
    c.remote("set_camera", &DropSynchronizer::setCamera, FromMember).accepts(sendersPlayer);
}

namespace {
// A record takes 16 + 9 + 2 * 26 + 2 * 23 = 123 bits, which fit into the 16 bytes of
// DELTA_STREAM_SIZE. The reader cuts the packet into slices of that size, so a sum above 128 bits
// needs a larger constant.
constexpr int UID_BIT_SIZE = 16, ROTATION_BIT_SIZE = 9, POSITION_BIT_SIZE = 26, VELOCITY_BIT_SIZE = 23;
constexpr double POSITION_FACTOR = 1000, Y_POSITION_SHIFT = 100, VELOCITY_FACTOR = 10000;
constexpr double STILL_SPEED = 0.001; // pixels a second
// A drop at rest is checked only once in this time. That is early enough, as drops are sent long before they
// enter a player's view.
constexpr int TICKS_BETWEEN_SLEEPER_CHECKS = 32;
// When a player comes near a resting drop, its place is sent several times, as packets can get lost.
constexpr int PACKETS_AT_REST = 3;

void packDeltaData(const Carryable& drop, PackedByteStream& out) {
    BitPackedByteStream record;
    record.packBits(drop.UID, UID_BIT_SIZE);
    record.packRotation(wrapAngle(drop.rotation()), ROTATION_BIT_SIZE);
    record.packSignedFloat(drop.position().x, POSITION_BIT_SIZE, POSITION_FACTOR);
    record.packUnsignedFloat(drop.position().y, POSITION_BIT_SIZE, POSITION_FACTOR, Y_POSITION_SHIFT);
    record.packSignedFloat(drop.velocity().x, VELOCITY_BIT_SIZE, VELOCITY_FACTOR);
    record.packSignedFloat(drop.velocity().y, VELOCITY_BIT_SIZE, VELOCITY_FACTOR);
    out.appendArray(record.data);
    // Puts the offset behind the record, so that whatever is encoded next doesn't start inside it.
    out.offset = out.size();
}
} // namespace

void DropSynchronizer::onEnter() {
    Super::onEnter();
    drops = as<Drops>(parent());
    setAwake(true); // players also look around in a pause and after the run
}
void DropSynchronizer::watch(Carryable* drop) {
    auto mayMove = [this, drop] { awake[drop->UID] = drop; };
    drop->woke.connect(this, mayMove);
    // A new drop counts as awake without waiting for the signal. If it rests, the next prepareData
    // takes it out again.
    mayMove();
}
// Without this, a later drop that draws the same UID would inherit the old watchers and not count
// as new.
void DropSynchronizer::forget(int uid) {
    awake.erase(uid);
    dropsVisibleByTarrow.erase(uid);
}

// ---- what a client's players see ----

void DropSynchronizer::setCamera(std::string playerId, Vec2 place) { cameras[playerId] = place; }

DropSynchronizer::Sight DropSynchronizer::sightOf(const Tarrow& tarrow) const {
    auto camera = cameras.find(tarrow.playerId);
    // Until a camera place is known, both points are the Tarrow's, and the sight is a single
    // circle.
    return {tarrow.globalPosition(), camera == cameras.end() ? tarrow.globalPosition() : camera->second,
            Network->getDropSyncDistance(tarrow.playerId)};
}
bool DropSynchronizer::Sight::holds(Vec2 place, double margin) const {
    // Being near one of the two points is enough. With a reach of 2000 and a margin of 100, a
    // place 1850 pixels away is held, one at 1950 isn't.
    return std::min(place.distanceTo(tarrow), place.distanceTo(camera)) < reach - margin;
}

// On a client: tells the host where the cameras look, and how much they show.
void DropSynchronizer::frame(double) {
    constexpr double LEAST_MOTION = 100, LEAST_ZOOM = 0.2;
    if (Network->isServer() || !Level->viewports ||
        !targetConnectionStates.has(Network->localConnectionState))
        return;
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        CameraBase* camera = Level->viewports->getPlayerCam(tarrow->playerId);
        if (!camera || !camera->isInTree()) continue;
        Vec2 place = camera->globalPosition();
        double& zoom = toldZooms[tarrow->playerId]; // 0 at first
        bool hasZoomed = std::abs(camera->zoom().x - zoom) > LEAST_ZOOM;
        // Distance is measured from the place told last, not from the last frame, so slow motion
        // adds up: after steps of 60 and 50 pixels in one direction, the second one is reported.
        if (!hasZoomed && cameras[tarrow->playerId].distanceTo(place) < LEAST_MOTION) continue;
        zoom = camera->zoom().x;
        setCamera(tarrow->playerId, place);
        remote(this, &DropSynchronizer::setCamera, tarrow->playerId, place).toHost();
        Level->viewports->updateAndNetworkViewportSizes();
    }
}

// ---- while the game runs ----

// Finds the drops that may have to be sent to clients on this tick.
void DropSynchronizer::prepareData() {
    // From here on `awake` holds no sleepers, and the loop below adds nothing but sleepers, so no
    // drop is listed twice.
    std::erase_if(awake, [](auto& entry) { return !entry.second || entry.second->isAsleep(); });
    inQuestion.clear();
    for (auto& [uid, drop] : awake) inQuestion.push_back(drop);
    auto& all = drops->drops;
    // Resumes by UID, as a kept iterator would become invalid when its drop is removed. With 100
    // drops, `i` takes the values 0, 32, 64 and 96: four drops are looked at in each call, and a
    // round takes 25 calls.
    auto next = all.upper_bound(lastLookedAt);
    for (size_t i = 0; i < all.size(); i += TICKS_BETWEEN_SLEEPER_CHECKS, ++next) {
        if (next == all.end()) next = all.begin();
        lastLookedAt = next->first;
        if (next->second && next->second->isAsleep()) inQuestion.push_back(next->second);
    }
}

// Drops that move where one of the peer's players sees them or have just come there, and those that `forceVisible`
// has named.
std::vector<Carryable*> DropSynchronizer::activeDrops(int peerId) {
    std::vector<std::pair<int, Sight>> sights; // with the player's number
    for (Tarrow* tarrow : Tarrows->getPeer(peerId).getAll())
        sights.emplace_back(Utils::encodePlayerId(tarrow->playerId), sightOf(*tarrow));

    std::vector<Carryable*> active;
    for (Carryable* drop : inQuestion) {
        if (drop->isDying()) continue;
        bool moves = !drop->isAsleep() && drop->velocity().length() > STILL_SPEED;
        // The entry stays when its last watcher leaves, until `forget` removes it. So isNew is
        // true just once for each entry, and players who come near later start with
        // PACKETS_AT_REST.
        auto [entry, isNew] = dropsVisibleByTarrow.try_emplace(drop->UID);
        auto& watchers = entry->second;
        bool isActive = false;
        for (auto& [player, sight] : sights) {
            auto watcher = std::ranges::find(watchers, player, &Watcher::player);
            if (!sight.holds(drop->position())) {
                // A player who comes back is then a new watcher, for whom a resting drop is listed
                // again.
                if (watcher != watchers.end()) watchers.erase(watcher);
                continue;
            }
            if (watcher == watchers.end())
                watcher = watchers.insert(watcher, {player, isNew ? 0 : PACKETS_AT_REST});
            // The loop doesn't stop at the first hit, because the counter of each player in sight
            // has to run down. A resting drop is active at 3, 2 and 1, and no longer at 0.
            isActive |= moves || watcher->timesToTell > 0;
            watcher->timesToTell = std::max(0, watcher->timesToTell - 1);
        }
        if (isActive) active.push_back(drop);
    }
    for (auto& [uid, times] : forcedVisibleDrops) {
        Carryable* drop = times > 0 ? drops->getDrop(uid) : nullptr;
        // Forced drops skip the checks of sight and motion, but one that is already listed must
        // not take up a second record.
        if (drop && !drop->isDying() && std::ranges::find(active, drop) == active.end())
            active.push_back(drop);
    }
    return active;
}

void DropSynchronizer::getDeltaData(int peerId, PackedByteStream& out) {
    auto active = activeDrops(peerId);
    size_t count = std::min(active.size(), size_t(SYNC_DROP_COUNT_PER_FRAME));
    out.encodeU16(int64_t(count));
    int none = 0;
    // With 40 active drops, the first packet has those at 0 to 31, and the next one has 32 to 39
    // and then 0 to 23. The check in the loop also catches an index left over from a longer list.
    int& turn = active.size() > count ? currentDropIndexByPeer[peerId] : none;
    for (size_t i = 0; i < count; ++i) {
        if (turn >= int(active.size())) turn = 0;
        packDeltaData(*active[size_t(turn++)], out);
    }
    // Has to come before the size is written: the reader relies on that number, and the loop uses
    // each pointer unchecked.
    std::erase_if(drops->bundles, [](auto& entry) { return !entry.second || entry.second->isDying(); });
    out.encodeU16(int64_t(drops->bundles.size()));
    for (auto& [uid, bundle] : drops->bundles) {
        out.encodeU32(uid);
        out.encodeVector(bundle->center);
    }
}

void DropSynchronizer::setDeltaData(PackedByteStream& in) {
    for (int count = in.decodeU16(); count > 0; --count) {
        auto record = BitPackedByteStream::fromBytes(in.slice(DELTA_STREAM_SIZE).data);
        int uid = int(record.unpackBits(UID_BIT_SIZE));
        double rotation = record.unpackRotation(ROTATION_BIT_SIZE);
        double x = record.unpackSignedFloat(POSITION_BIT_SIZE, POSITION_FACTOR);
        double y = record.unpackUnsignedFloat(POSITION_BIT_SIZE, POSITION_FACTOR, Y_POSITION_SHIFT);
        double vx = record.unpackSignedFloat(VELOCITY_BIT_SIZE, VELOCITY_FACTOR);
        double vy = record.unpackSignedFloat(VELOCITY_BIT_SIZE, VELOCITY_FACTOR);
        if (!record.ok()) return net().refuse("drops", "a packet that was cut short");
        // An unknown UID is skipped only after its record has been read, so the next one still
        // starts at the right byte.
        if (Carryable* drop = drops->getDrop(uid))
            drop->applySyncData(serverTick, {x, y}, rotation, {vx, vy}, int(drops->drops.size()));
    }
    for (int count = in.decodeU16(); count > 0 && in.ok(); --count) {
        auto known = drops->bundles.find(uint32_t(in.decodeU32()));
        Vec2 center = in.decodeVector();
        if (known != drops->bundles.end() && known->second && center.isFinite())
            known->second->center = center;
    }
    if (!in.ok()) net().refuse("bundles", "a packet that was cut short");
}

void DropSynchronizer::forceVisible(int uid, bool visible) {
    // Counts callers: after two calls with `true` and one with `false`, the drop is still forced.
    int& count = forcedVisibleDrops[uid];
    count += visible ? 1 : -1;
    if (count >= 0) return;
    count = 0;
    Logger->error(formatted("forced_visible for drop %d has been called too many times, clamping at 0", uid));
}

// ---- for a peer that joins ----

void DropSynchronizer::getInitialData(int, PackedByteStream& out) {
    std::vector<Carryable*> all;
    for (auto& [uid, carryable] : drops->drops) {
        // Leaves out drops that are being absorbed: no later call would remove them on the joining peer.
        auto drop = as<Drop>(carryable);
        if (carryable && !carryable->isDying() && !(drop && drop->absorbed)) all.push_back(carryable);
    }
    out.encodeU16(int64_t(all.size()));
    for (Carryable* drop : all) DropRecord::of(*drop).write(out);
    // Only hidden drops remain. Their UIDs follow the records, as the reader must have spawned a
    // drop before it can hide it.
    std::erase_if(all, &Carryable::isVisible);
    out.encodeU16(int64_t(all.size()));
    for (Carryable* hidden : all) out.encodeU16(hidden->UID);
    std::erase_if(drops->bundles, [](auto& entry) { return !entry.second || entry.second->isDying(); });
    out.encodeU16(int64_t(drops->bundles.size()));
    for (auto& [uid, bundle] : drops->bundles) bundle->writeTo(out);
}

void DropSynchronizer::setInitialData(PackedByteStream& in) {
    if (Tarrows->hasInitialTarrowsSpawned) return applyInitialData(in);
    drops->wait();
    // Captures the stream by value, since the caller's one may be gone when the signal comes.
    auto apply = [this, in] { applyInitialData(in); };
    Tarrows->initialTarrowsSpawned.connect(this, apply).once();
}

void DropSynchronizer::applyInitialData(PackedByteStream in) {
    for (int count = in.decodeU16(); count > 0 && in.ok(); --count)
        if (auto record = DropRecord::read(in)) drops->spawn(*record);
    for (int count = in.decodeU16(); count > 0 && in.ok(); --count)
        if (Carryable* drop = drops->getDrop(in.decodeU16())) drop->forceHide = true, drop->hide();
    for (int count = in.decodeU16(); count > 0 && in.ok(); --count) drops->spawnBundle(in);
    if (!in.ok()) net().refuse("drops", "join data that was cut short");
    // Also runs after a failed read, as the calls held back by `wait` would otherwise stay in the
    // queue.
    drops->goOn();
}
