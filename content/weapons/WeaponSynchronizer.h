// Keeps the weapons of a station the same on all peers: their number, their states and their hits. The player
// in the seat has the authority.
#pragma once
#include "systems/network/Synchronizer.h"

class KolvStation;
class PrimaryWeapon;

class WeaponSynchronizer : public Synchronizer {
    NODE(WeaponSynchronizer, Synchronizer)
public:
    void get_delta_data(int peerId, PackedByteStream& out) override;   // only weapons in battle
    void get_initial_data(int peerId, PackedByteStream& out) override; // all weapons
    void set_delta_data(PackedByteStream& in) override { read(in, false); }
    void set_initial_data(PackedByteStream& in) override { read(in, true); }
    void prepare_data() override; // sends hits to the host
    void onBuilt() override;

private:
    void write(const std::vector<PrimaryWeapon*>& weapons, bool first, PackedByteStream& out) const;
    void read(PackedByteStream& in, bool first) const;
    void take_hits(int64_t uid, Bytes hits);
    void on_weapons_changed();
    void network_spawn(int64_t uid);
    PrimaryWeapon* find(int64_t uid) const;
    KolvStation* station = nullptr;
};
