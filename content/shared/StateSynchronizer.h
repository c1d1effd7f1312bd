// Keeps a thing the same on all peers. It sends the thing's state to joining peers, and to all peers after a
// change, at most once a tick. It is a child of the root of the thing's scene:
//   class Farm : public CellarGadget { ... };  // is Saveable, and SharedUse if players use it
//   Synchronizer: { class: StateSynchronizer, target_connection_states: [LEVEL_STAGE_SYNC] }
// `networkRpc` sends the thing's own remote calls to the same peers.
#pragma once
#include "systems/network/Synchronizer.h"

struct SharedUse;

class StateSynchronizer : public Synchronizer {
    NODE(StateSynchronizer, Synchronizer)
public:
    void changed() { fullSyncNextTick = true; } // call this on the host
    void requestState();                        // a remote call to the host, from a peer without the state
    void request(const std::string& playerId, int what); // asks the host whether a player may use the thing
    void onReady() override;

    void getDeltaData(int, PackedByteStream&) override {}
    void getInitialData(int peerId, PackedByteStream& out) override;
    void setInitialData(PackedByteStream& in) override;
    void getFullSyncData(int peerId, PackedByteStream& out) override { getInitialData(peerId, out); }
    void setFullSyncData(PackedByteStream& in) override { setInitialData(in); }

private:
    SharedUse* usedThing() const;
    bool isShared() const;
    void requestUse(std::string playerId, int what);
    void remoteUsed(std::string playerId, int what);
    void remoteRefused(std::string playerId, int what);
};
