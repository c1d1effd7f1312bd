// Keeps each client's copy of the property store in step with the host's: a whole copy first, from then on
// what was written since the last tick, every key once with its newest value, in the order of the first
// writes.
#pragma once
#include "systems/network/Synchronizer.h"
#include <map>

class DataSynchronizer : public Synchronizer {
    NODE(DataSynchronizer, Synchronizer)
public:
    void prepare_data() override;
    void get_delta_data(int peerId, PackedByteStream& out) override;
    void set_delta_data(PackedByteStream& in) override;
    void get_initial_data(int peerId, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;
    void on_network_tick(int64_t tick) override;

    void markInitial(int peerId); // a whole copy is on its way to it
    void forget(int peerId) { changes_by_peer_id.erase(peerId); }
    // After a save was loaded: sends a whole copy, as single changes would set off achievements.
    void copyToAll();

    void onBuilt() override;

private:
    std::map<int, Dict> changes_by_peer_id; // not sent yet
};
