/*
 * Creates the monsters of all peers and keeps the copies in step with the host. The host writes a
 * packet, builds its own monster from it through `spawn`, and then sends it to the others, who run
 * the same function. Afterwards phases and deaths travel as single messages, while health, stun
 * and the host's clock go out with each tick. `monsters` holds the living ones by UID, and a death
 * removes the entry first, so later messages about it find nothing. `clock` is the common time by
 * which late copies measure how much they have to make up for.
 */
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/MonsterKind.h"
#include "content/worlds/Worldd.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include <cmath>

REGISTER(MonsterSynchronizer, c) {
    // Creation and phases are accepted from the host alone. Deaths can also come from clients,
    // which report what they shot, so the sender has to be in the level and the monster has to
    // attack the sender's team.
    c.remote("spawn_from_bytes", &MonsterSynchronizer::spawnFromBytes, FromHost)
        .remote("_remote_set_phase", &MonsterSynchronizer::remoteSetPhase, FromHost)
        .remote("_remote_kill_monster", &MonsterSynchronizer::remoteKillMonster, FromMember)
        .onlyIf(&MonsterSynchronizer::isSenderInLevel)
        .accepts(Limit{"a monster that attacks its team", &MonsterSynchronizer::attacksSender});
}

namespace {
constexpr std::string_view SOURCE = "MonsterSynchronizer.spawn_from_bytes";
constexpr double MOST_CATCHING_UP_SECONDS = 10; // for a copy that is behind the host's monster

// A monster without health or a stun threshold could never be killed, and its wave would never end.
bool hasRules(std::string_view breed) {
    // A missing key counts as 0 and is refused, too.
    for (auto key : {".health", ".fullStunThreshold"})
        if (Data->ofOr(breed, key, 0).real() <= 0) {
            Logger->error(std::string(breed) + key + " must be more than 0",
                          "MonsterSynchronizer.network_spawn");
            return false;
        }
    return true;
}
} // namespace

// ---- creation ----

bool MonsterSynchronizer::networkSpawn(int type, const Bytes& kindData, const std::string& teamId,
                                       bool fromSpawnPlan) {
    auto kind = MonsterKind::of(type);
    if (!kind)
        return Logger->error("there is no such monster", "MonsterSynchronizer.network_spawn", type), false;
    if (!hasRules(kind->breed)) return false;
    int64_t uid;
    // A number in use is drawn again, because `spawn` drops a packet whose UID it already knows.
    do uid = Program::current->random.whole();
    while (getMonster(uid));
    PackedByteStream out;
    // `spawn` reads these fields in the same order. The data of the kind comes last, as
    // `setSpawnData` reads it from where the common fields end.
    out.encodeU8(type);
    out.encodeU32(uid);
    out.encodeVar(teamId);
    out.encodeFloat(clock);
    out.appendArray(kindData);
    // Building the host's copy first means that a packet the host itself can't use isn't sent.
    if (!spawn(out.data, fromSpawnPlan)) return false;
    networkRpc(remote(this, &MonsterSynchronizer::spawnFromBytes, out.data));
    return true;
}
// The packet doesn't say whether the monster belongs to the spawn plan, so `inOriginalSpawnPlan`
// stays false on clients.
void MonsterSynchronizer::spawnFromBytes(Bytes buffer) { spawn(buffer, false); }

bool MonsterSynchronizer::spawn(const Bytes& buffer, bool fromSpawnPlan) {
    auto in = PackedByteStream::fromBytes(buffer);
    int type = in.decodeU8();
    int64_t uid = in.decodeU32();
    std::string teamId = in.decodeVar().text();
    double born = in.decodeFloat();
    // An infinite `born` would pass into `clock` below and spoil the age of every monster.
    if (!in.ok() || !std::isfinite(born))
        return Logger->error("a monster's packet was cut short", SOURCE), false;
    // For a player who has just joined, setInitialData has already created this monster.
    if (getMonster(uid)) return false;
    Monster* monster = create(type, uid, teamId);
    if (!monster) return false;
    monster->inOriginalSpawnPlan = fromSpawnPlan;
    monster->born = born;
    // A packet from the host's future shows that this clock is slow: at 12.0 with `born` 12.4 it
    // jumps to 12.4, so the monster's age doesn't start below zero.
    clock = std::max(clock, born);
    // `ok` is asked again because `setSpawnData` may have read past the end.
    if (monster->setSpawnData(in) && in.ok()) {
        // `introduce` has already freed the monster if it fails. Catching up has to wait for it,
        // as the simulation needs a monster that is in the tree.
        if (!introduce(monster)) return false;
        catchUp(*monster);
        return true;
    }
    Logger->error("a monster's packet makes no sense", SOURCE, type);
    monster->free();
    return false;
}

// The new monster is in neither the tree nor `monsters`. The caller must pass it to `introduce` or
// free it.
Monster* MonsterSynchronizer::create(int type, int64_t uid, const std::string& teamId) const {
    auto kind = MonsterKind::of(type);
    if (!kind) return Logger->error("there is no such monster", SOURCE, type), nullptr;
    auto world = Worldd::of(teamId);
    if (!world) {
        Logger->error(
            "tried to spawn a monster but Level.worldsByTeamId does not contain a world for team '" + teamId +
                "'",
            SOURCE);
        return nullptr;
    }
    auto monster = makeScene<Monster>(kind->scene());
    if (!monster) return nullptr;
    monster->type = kind->type;
    monster->UID = uid;
    // Seeded before the packet's own data is read, so `setSpawnData` can already draw the same
    // numbers on all peers.
    monster->dice.setSeed(uint64_t(uid));
    monster->teamId = teamId;
    monster->world = world;
    return monster;
}

// Enters the monster in the list before `spawned` is emitted, so that listeners can look it up.
// One of them has to give it a parent; otherwise the entry is undone, the monster is freed, and
// the caller must not touch it again.
bool MonsterSynchronizer::introduce(Monster* monster) {
    monsters.emplace_back(monster->UID, monster);
    if (Network->isServer())
        monster->networkPhaseChanged.connect(this, &MonsterSynchronizer::relayPhase, monster);
    monster->died.connect(this, &MonsterSynchronizer::relayDeath, monster);
    spawned(monster);
    if (monster->parent()) return true;
    forget(monster->UID);
    monster->free();
    return false;
}

Monster* MonsterSynchronizer::getMonster(int64_t uid) const {
    auto found = std::ranges::find(monsters, uid, [](auto& entry) { return entry.first; });
    return found == monsters.end() ? nullptr : found->second.get();
}
void MonsterSynchronizer::forget(int64_t uid) {
    // Also sweeps out entries whose monster has been freed.
    std::erase_if(monsters, [uid](auto& entry) { return entry.first == uid || !entry.second; });
}

// ---- changes and deaths ----

void MonsterSynchronizer::relayPhase(int phase, Bytes buffer, Monster* monster) {
    networkRpc(remote(this, &MonsterSynchronizer::remoteSetPhase, monster->UID, phase, buffer, clock));
}
void MonsterSynchronizer::remoteSetPhase(int64_t uid, int phase, Bytes buffer, double told) {
    // Sent at 20.0 and heard at 20.3, the phase is 0.3 seconds old. If this clock is behind the
    // host's, the age is 0 rather than negative.
    if (auto monster = getMonster(uid))
        monster->hearPhase(phase, std::move(buffer), clamp(clock - told, 0, MOST_CATCHING_UP_SECONDS));
}

// A client that has shot a monster down tells the others. It does so after the next tick, which sends the
// hit, as the host has to count the damage first. All other deaths are reported by the host.
void MonsterSynchronizer::relayDeath(Monster* monster) {
    forget(monster->UID);
    bool shot = !monster->alive();
    // Holds the UID instead of the monster, which may be freed before the message is sent.
    auto tell = [this, uid = monster->UID, shot] {
        networkRpc(remote(this, &MonsterSynchronizer::remoteKillMonster, uid, shot));
    };
    if (Network->isServer())
        tell();
    else if (shot)
        Network->networkTick.connect(this, [this, tell](int64_t) { later(tell); }).once();
}
bool MonsterSynchronizer::isSenderInLevel() const {
    return std::ranges::any_of(Network->clients, [&](auto& client) {
        return client->peerId == net().sender() && targetConnectionStates.has(client->connectionState);
    });
}
bool MonsterSynchronizer::attacksSender(const Limit& limit, const Object& target, const Value& uid) {
    Monster* monster = static_cast<const MonsterSynchronizer&>(target).getMonster(uid.whole());
    // Two players can report the same monster; at the second report its team can't be looked up
    // any more.
    if (!monster) return limits::isUsual(limit, target, uid); // the monster is already dead
    return limits::isSendersTeam(limit, target, monster->teamId);
}
// Kills a monster. With `shot` it was killed by a hit, so this copy doesn't explode at the Kolv, even if it
// was about to.
void MonsterSynchronizer::remoteKillMonster(int64_t uid, bool shot) {
    Monster* monster = getMonster(uid);
    if (!monster) return;
    forget(uid);
    // Without this, the death would be reported once more from here.
    monster->died.disconnect(this, &MonsterSynchronizer::relayDeath);
    if (shot) monster->loseHealth(monster->currentHealth);
    monster->die();
    monster->animateDeath();
}

// ---- the clock, and the state sent with each tick ----

void MonsterSynchronizer::physicsStep(double dt) { clock += dt; }
void MonsterSynchronizer::setClock(double host) {
    constexpr double SETTING_BACK_SHARE = 0.02; // the clock is set forward at once, but back slowly
    double ahead = host - clock;
    // Half a second behind, the clock gains the full 0.5; half a second ahead, it loses only 0.01
    // per call.
    clock += std::max(ahead, ahead * SETTING_BACK_SHARE);
    // Goes through a copy of the list, because a monster can die while it catches up, and
    // `relayDeath` then erases its entry.
    for (auto& [uid, monster] : std::vector(monsters))
        if (monster) catchUp(*monster);
}
// Lets a copy whose packet arrived late make up for the time since the host created the monster.
void MonsterSynchronizer::catchUp(Monster& monster) const {
    constexpr double IGNORED_DELAY_SECONDS = 0.05, MOST_CREDIBLE_DELAY_SECONDS = 30;
    // At clock 50, a monster born at 42 that has lived 7.5 seconds is 0.5 behind.
    double behind = clock - monster.born - monster.lived;
    if (behind < IGNORED_DELAY_SECONDS) return;
    // No packet is this late: the clock was wrong, so the monster has nothing to make up for.
    if (behind > MOST_CREDIBLE_DELAY_SECONDS) return void(monster.lived += behind);
    // A gap of 14 seconds is cut to 10, which bounds the work done in one go.
    behind = std::min(behind, MOST_CATCHING_UP_SECONDS);
    monster.lived += behind;
    monster.makeUp(behind);
}
void MonsterSynchronizer::getDeltaData(int, PackedByteStream& out) {
    // Without monsters nothing is written. The reader's first decoding then fails, and it leaves
    // its clock alone.
    if (!monsters.empty()) out.encodeFloat(clock);
    for (auto& [uid, monster] : monsters) {
        if (!monster) continue;
        out.encodeU32(uid);
        out.encodeFloat(monster->stunIntensity);
        out.encodeFloat(monster->currentHealth);
    }
}
void MonsterSynchronizer::setDeltaData(PackedByteStream& in) {
    double host = in.decodeFloat();
    if (in.ok() && std::isfinite(host)) setClock(host);
    while (in.isNotFinished()) {
        int64_t uid = in.decodeU32();
        double stun = in.decodeFloat(), health = in.decodeFloat();
        // The entries have no length of their own, so nothing after a bad one can be read. Those
        // before it stay applied.
        if (!in.ok() || !std::isfinite(stun) || !std::isfinite(health))
            return Logger->error("the state of the monsters makes no sense",
                                 "MonsterSynchronizer.set_delta_data");
        Monster* monster = getMonster(uid);
        // All three values have been read by now, so skipping an unknown monster leaves the stream
        // at the next entry.
        if (!monster) continue;
        monster->stunIntensity = stun;
        // Derived at once, so that `pace` follows the host's stun from here on.
        monster->currentStunLevel = monster->stunLevel();
        monster->hearHealth(float(health));
    }
}

// ---- for a peer that joins in the middle of a wave ----

void MonsterSynchronizer::getInitialData(int, PackedByteStream& out) {
    for (auto& [uid, monster] : monsters) {
        if (!monster) continue;
        // A monster that can't be sent in full takes up a single false, which the reader skips.
        // Its order of fields must match this one.
        out.encodeBool(monster->supportsFullSync);
        if (!monster->supportsFullSync) continue;
        Bytes state = monster->getFullSyncData();
        out.encodeU32(uid);
        out.encodeVar(monster->teamId);
        out.encodeU8(monster->type);
        out.encodeFloat(monster->stunIntensity);
        // The length lets the reader step over a state that it doesn't use, such as that of a
        // monster it already has.
        out.encodeU32(int64_t(state.size()));
        for (uint8_t byte : state) out.encodeU8(byte);
    }
}
void MonsterSynchronizer::setInitialData(PackedByteStream& in) {
    constexpr std::string_view HERE = "MonsterSynchronizer.set_initial_data";
    while (in.isNotFinished()) {
        if (!in.decodeBool()) continue;
        int64_t uid = in.decodeU32();
        std::string teamId = in.decodeVar().text();
        int type = in.decodeU8();
        double stun = in.decodeFloat();
        auto state = in.slice(size_t(in.decodeU32()));
        if (!in.ok() || !std::isfinite(stun))
            return Logger->error("the monsters of the level make no sense", HERE);
        // The packet for creation may have come first; a second copy with the same UID must not
        // arise.
        if (getMonster(uid)) continue;
        Monster* monster = create(type, uid, teamId);
        if (!monster) continue;
        // Reading the state may overwrite UID, kind and team, so they have to agree with the
        // values sent in front of it.
        if (monster->setFullSyncData(state) && monster->UID == uid && monster->type == type &&
            monster->teamId == teamId) {
            monster->stunIntensity = stun;
            // No catching up here: the next `setClock` does that for every monster in the list.
            introduce(monster);
        } else {
            Logger->error("a monster of the level makes no sense", HERE, type);
            monster->free();
        }
    }
}
