// Keeps each client's copy of the property store equal to the host's. A client first gets a whole copy, then
// once a tick the properties written since: each key once, with its newest value, in order of the first
// write to it.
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

    void markInitial(int peerId); // notes that a whole copy is on its way to this peer
    void forget(int peerId) { changes_by_peer_id.erase(peerId); }
    // After a save was loaded: sends a whole copy, as single changes would set off achievements.
    void copyToAll();

    void onBuilt() override;

private:
    std::map<int, Dict> changes_by_peer_id; // changes that wait to be sent
};
