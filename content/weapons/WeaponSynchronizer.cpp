#include "content/weapons/WeaponSynchronizer.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/net/Limits.h"
#include "engine/net/Net.h"
#include "systems/network/Network.h"
#include <algorithm>

constexpr size_t MOST_HIT_BYTES = 50'000; // enough for a thousand hits, which is more than any wave needs

REGISTER(WeaponSynchronizer, c) {
    c.remote("network_spawn", &WeaponSynchronizer::networkSpawn, FromHost)
        .remote("take_hits", &WeaponSynchronizer::takeHits, FromOwner)
        .accepts(usualLimit, longest(MOST_HIT_BYTES));
}

void WeaponSynchronizer::onBuilt() {
    station = as<KolvStation>(parent());
    station->weaponsChanged.connect(this, &WeaponSynchronizer::onWeaponsChanged);
}

PrimaryWeapon* WeaponSynchronizer::find(int64_t uid) const {
    auto& weapons = station->getControlledWeapons();
    auto found = std::ranges::find(weapons, uid, &PrimaryWeapon::UID);
    return found == weapons.end() ? nullptr : *found;
}

// ---- the list of weapons ----

void WeaponSynchronizer::onWeaponsChanged() {
    initalSyncs.clear(); // all clients get the initial data again, which includes the new weapon
    if (!Network->isServer()) return;
    for (auto weapon : station->getControlledWeapons())
        networkRpc(remote(this, &WeaponSynchronizer::networkSpawn, weapon->UID));
}
void WeaponSynchronizer::networkSpawn(int64_t uid) {
    if (!find(uid)) station->kolv()->remoteAddWeapon(uid, station);
}

// ---- hits: sent apart from the states, which may get lost and end with the battle ----

void WeaponSynchronizer::prepareData() {
    for (auto weapon : station->getControlledWeapons())
        if (!weapon->hitMonsterUIDs.empty())
            remote(this, &WeaponSynchronizer::takeHits, weapon->UID, weapon->getHitData()).toHost();
}
void WeaponSynchronizer::takeHits(int64_t uid, Bytes bytes) {
    if (auto weapon = find(uid)) weapon->setHitData(bytes);
}

// ---- states ----

void WeaponSynchronizer::write(const std::vector<PrimaryWeapon*>& weapons, bool first,
                               PackedByteStream& out) const {
    auto put = [&](const Bytes& bytes) {
        out.encodeU32(int64_t(bytes.size()));
        out.appendArray(bytes);
        out.offset = out.size();
    };
    out.encodeU8(int64_t(weapons.size()));
    for (auto weapon : weapons) {
        out.encodeU32(weapon->UID);
        put(first ? weapon->getInitialData() : weapon->getDeltaData());
    }
}
void WeaponSynchronizer::getInitialData(int, PackedByteStream& out) {
    write(station->getControlledWeapons(), true, out);
}
void WeaponSynchronizer::getDeltaData(int, PackedByteStream& out) {
    std::vector<PrimaryWeapon*> running;
    std::ranges::copy_if(station->getControlledWeapons(), std::back_inserter(running),
                         &PrimaryWeapon::started);
    write(running, false, out);
}

// Reads the whole packet before anything takes effect: a damaged one changes nothing. A state that arrives
// after the battle has ended is ignored, as it would start the weapon again.
void WeaponSynchronizer::read(PackedByteStream& in, bool first) const {
    struct Entry {
        int64_t uid;
        Bytes state;
    };
    bool whole = true;
    auto take = [&]() -> Bytes {
        size_t length = size_t(in.decodeU32());
        whole = whole && in.ok() && length <= in.size() - in.offset;
        return whole ? in.slice(length).data : Bytes();
    };
    std::vector<Entry> entries;
    for (int left = in.decodeU8(); left > 0 && whole; --left) {
        Entry entry{.uid = in.decodeU32(), .state = take()};
        entries.push_back(std::move(entry));
    }
    if (!whole || !in.ok()) return net().refuse("the state of weapons", "it is cut short or makes no sense");

    for (auto& entry : entries) {
        auto weapon = find(entry.uid);
        if (weapon && first)
            weapon->setInitialData(entry.state);
        else if (weapon && weapon->started)
            weapon->setDeltaData(entry.state);
        else if (!weapon && first) // no warning for later states: they may come before the weapon
            Program::current->log.warn("Tried to set a weapon's delta data but it didn't exist. UID: " +
                                       std::to_string(entry.uid));
    }
}
