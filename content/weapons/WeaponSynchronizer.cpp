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
    c.remote("network_spawn", &WeaponSynchronizer::network_spawn, FromHost)
        .remote("take_hits", &WeaponSynchronizer::take_hits, FromOwner)
        .accepts(usualLimit, longest(MOST_HIT_BYTES));
}

void WeaponSynchronizer::onBuilt() {
    station = as<KolvStation>(parent());
    station->weaponsChanged.connect(this, &WeaponSynchronizer::on_weapons_changed);
}

PrimaryWeapon* WeaponSynchronizer::find(int64_t uid) const {
    auto& weapons = station->getControlledWeapons();
    auto found = std::ranges::find(weapons, uid, &PrimaryWeapon::UID);
    return found == weapons.end() ? nullptr : *found;
}

// ---- the list of weapons ----

void WeaponSynchronizer::on_weapons_changed() {
    inital_syncs.clear(); // all clients get the initial data again, which includes the new weapon
    if (!Network->is_server()) return;
    for (auto weapon : station->getControlledWeapons())
        network_rpc(remote(this, &WeaponSynchronizer::network_spawn, weapon->UID));
}
void WeaponSynchronizer::network_spawn(int64_t uid) {
    if (!find(uid)) station->kolv()->remoteAddWeapon(uid, station);
}

// ---- hits: unlike states they must never get lost, and can't wait for the next battle ----

void WeaponSynchronizer::prepare_data() {
    for (auto weapon : station->getControlledWeapons())
        if (!weapon->hitMonsterUIDs.empty())
            remote(this, &WeaponSynchronizer::take_hits, weapon->UID, weapon->get_hit_data()).toHost();
}
void WeaponSynchronizer::take_hits(int64_t uid, Bytes bytes) {
    if (auto weapon = find(uid)) weapon->set_hit_data(bytes);
}

// ---- states ----

void WeaponSynchronizer::write(const std::vector<PrimaryWeapon*>& weapons, bool first,
                               PackedByteStream& out) const {
    auto put = [&](const Bytes& bytes) {
        out.encode_u32(int64_t(bytes.size()));
        out.append_array(bytes);
        out.offset = out.size();
    };
    out.encode_u8(int64_t(weapons.size()));
    for (auto weapon : weapons) {
        out.encode_u32(weapon->UID);
        put(first ? weapon->get_initial_data() : weapon->get_delta_data());
    }
}
void WeaponSynchronizer::get_initial_data(int, PackedByteStream& out) {
    write(station->getControlledWeapons(), true, out);
}
void WeaponSynchronizer::get_delta_data(int, PackedByteStream& out) {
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
        size_t length = size_t(in.decode_u32());
        whole = whole && in.ok() && length <= in.size() - in.offset;
        return whole ? in.slice(length).data : Bytes();
    };
    std::vector<Entry> entries;
    for (int left = in.decode_u8(); left > 0 && whole; --left) {
        Entry entry{.uid = in.decode_u32(), .state = take()};
        entries.push_back(std::move(entry));
    }
    if (!whole || !in.ok()) return net().refuse("the state of weapons", "it is cut short or makes no sense");

    for (auto& entry : entries) {
        auto weapon = find(entry.uid);
        if (weapon && first)
            weapon->set_initial_data(entry.state);
        else if (weapon && weapon->started)
            weapon->set_delta_data(entry.state);
        else if (!weapon && first) // no warning for later states: they may come before the weapon
            Program::current->log.warn("Tried to set a weapon's delta data but it didn't exist. UID: " +
                                       std::to_string(entry.uid));
    }
}
