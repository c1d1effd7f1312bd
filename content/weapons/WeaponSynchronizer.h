// Keeps the weapons of a station the same on all peers. The host tells which weapons there are. Their states
// and hits come from the machine of the player in the seat.
#pragma once
#include "systems/network/Synchronizer.h"

class KolvStation;
class PrimaryWeapon;

class WeaponSynchronizer : public Synchronizer {
    NODE(WeaponSynchronizer, Synchronizer)
public:
    void getDeltaData(int peerId, PackedByteStream& out) override;   // only weapons in battle
    void getInitialData(int peerId, PackedByteStream& out) override; // all weapons
    void setDeltaData(PackedByteStream& in) override { read(in, false); }
    void setInitialData(PackedByteStream& in) override { read(in, true); }
    void prepareData() override; // sends hits to the host
    void onBuilt() override;

private:
    void write(const std::vector<PrimaryWeapon*>& weapons, bool first, PackedByteStream& out) const;
    void read(PackedByteStream& in, bool first) const;
    void takeHits(int64_t uid, Bytes hits);
    void onWeaponsChanged();
    void networkSpawn(int64_t uid);
    PrimaryWeapon* find(int64_t uid) const;
    KolvStation* station = nullptr;
};
