// Keeps each client's copy of the property store equal to the host's. A client first gets a whole copy, then
// once a tick the properties written since: each key once, with its newest value, in order of the first
// write to it.
#pragma once
#include "systems/network/Synchronizer.h"
#include <map>

class DataSynchronizer : public Synchronizer {
    NODE(DataSynchronizer, Synchronizer)
public:
    void prepareData() override;
    void getDeltaData(int peerId, PackedByteStream& out) override;
    void setDeltaData(PackedByteStream& in) override;
    void getInitialData(int peerId, PackedByteStream& out) override;
    void setInitialData(PackedByteStream& in) override;
    void onNetworkTick(int64_t tick) override;

    void markInitial(int peerId); // notes that a whole copy is on its way to this peer
    void forget(int peerId) { changesByPeerId.erase(peerId); }
    // After a save was loaded: sends a whole copy, as single changes would set off achievements.
    void copyToAll();

    void onBuilt() override;

private:
    std::map<int, Dict> changesByPeerId; // changes that wait to be sent
};
