// Keeps an object the same on all peers. Derive a class that writes and reads the object's data, and add it
// to the object's scene, which must have the same path on all peers:
//
//   class LampSynchronizer : public Synchronizer {
//       NODE(LampSynchronizer, Synchronizer)
//   public:
//       void getDeltaData(int, PackedByteStream& out) override { out.encodeFloat(lamp()->glow); }
//       void setDeltaData(PackedByteStream& in) override {
//           double glow = in.decodeFloat();
//           if (in.ok()) lamp()->glow = glow;
//       }
//   };
//   Synchronizer: { class: LampSynchronizer, target_connection_states: [LEVEL_STAGE_SYNC] }
//
// The peer with authority sends once a tick to each peer in a target state: first the initial data, from then
// on deltas, and a full sync before them if one is due. Empty data isn't sent. Unless `reliable`, deltas may
// be lost, so a delta mustn't depend on earlier ones.
#pragma once
#include "engine/net/Call.h"
#include "systems/network/ConnectionState.h"
#include "systems/network/PackedByteStream.h"

class Synchronizer : public Node {
    NODE(Synchronizer, Node)
public:
    Synchronizer();

    // ---- settings of the scene ----
    ConnectionStates targetConnectionStates;
    bool reliable = false; // sends deltas reliably; can't be changed once it is in the tree
    bool periodicFullSyncs = false;
    int ticksBetweenFullSync = 300;

    // ---- the data: override these ----
    virtual void prepareData() {} // called once a tick, before the data for each peer is written
    virtual void getDeltaData(int /*peerId*/, PackedByteStream& /*out*/) {}
    virtual void setDeltaData(PackedByteStream& /*in*/) {}
    virtual void getInitialData(int peerId, PackedByteStream& out) { getDeltaData(peerId, out); }
    virtual void setInitialData(PackedByteStream& in) { setDeltaData(in); }
    virtual void getFullSyncData(int peerId, PackedByteStream& out) { getDeltaData(peerId, out); }
    virtual void setFullSyncData(PackedByteStream& /*in*/) {}
    int64_t serverTick = 0; // the tick in which the data now being read was sent

    // ---- remote calls ----
    // Calls all peers in a target state; with `hereToo` also this one.
    void networkRpc(const Call& call, bool hereToo = false) const;
    void rpcServer(const Call& call) const { call.toHost(); }
    void rpcOrLocal(int peerId, const Call& call) const { call.to(peerId); }

    // ---- the tick ----
    bool paused = false;           // true: sends nothing; also true after it has left the tree
    bool fullSyncNextTick = false; // true: the next tick sends a full sync to all `initalSyncs`
    std::vector<int> initalSyncs;  // peers that have got their initial data
    int ticksUntilFullSync = 0;
    double tps = 0; // ticks sent or received in the last second
    virtual void onNetworkTick(int64_t tick);
    void manualTick(); // sends at once instead of waiting for the next tick

protected:
    void markTick();
    bool hasInitialData(int peerId) const;
    void reliableRemoteSetData(int64_t tick, Bytes bytes);

private:
    static constexpr int64_t TPS_UPDATE_TIME = 1'000'000; // microseconds
    using Taker = void (Synchronizer::*)(int64_t, Bytes);
    using Setter = void (Synchronizer::*)(PackedByteStream&);

    std::vector<std::string> targetNames() const { return targetConnectionStates.names(); }
    void setTargetNames(std::vector<std::string> names) {
        targetConnectionStates = ConnectionStates::fromNames(names);
    }
    void arrive();
    void send(Taker taker, int peerId, int64_t tick);
    void take(int64_t tick, Bytes& bytes, Setter setter);
    void unreliableRemoteSetData(int64_t tick, Bytes bytes);
    void remoteSetInitialData(int64_t tick, Bytes bytes);
    void remoteSetFullSyncData(int64_t tick, Bytes bytes);

    Taker remoteDataCall = nullptr;
    PackedByteStream packet; // reused each tick, to save memory allocations
    int tpsTicks = 0;
    int64_t tpsUpdate;
};
