// Keeps an object the same on all peers. Derive a class that writes and reads the object's data, and add it
// to the object's scene, which must have the same path on all peers:
//
//   class LampSynchronizer : public Synchronizer {
//       NODE(LampSynchronizer, Synchronizer)
//   public:
//       void get_delta_data(int, PackedByteStream& out) override { out.encode_float(lamp()->glow); }
//       void set_delta_data(PackedByteStream& in) override {
//           double glow = in.decode_float();
//           if (in.ok()) lamp()->glow = glow;
//       }
//   };
//   Synchronizer: { class: LampSynchronizer, target_connection_states: [LEVEL_STAGE_SYNC] }
//
// The peer with authority sends once a tick to each peer in a target state: first the initial data, from then
// on deltas, and a full sync before them if one is due. Empty data isn't sent. Unless `reliable`, deltas may
// be lost, so each must contain all that the next one needs.
#pragma once
#include "engine/net/Call.h"
#include "systems/network/ConnectionState.h"
#include "systems/network/PackedByteStream.h"

class Synchronizer : public Node {
    NODE(Synchronizer, Node)
public:
    Synchronizer();

    // ---- settings of the scene ----
    ConnectionStates target_connection_states;
    bool reliable = false; // sends deltas reliably; can't be changed once it is in the tree
    bool periodic_full_syncs = false;
    int ticks_between_full_sync = 300;

    // ---- the data: override these ----
    virtual void prepare_data() {} // called once a tick, before the data for the single peers
    virtual void get_delta_data(int /*peerId*/, PackedByteStream& /*out*/) {}
    virtual void set_delta_data(PackedByteStream& /*in*/) {}
    virtual void get_initial_data(int peerId, PackedByteStream& out) { get_delta_data(peerId, out); }
    virtual void set_initial_data(PackedByteStream& in) { set_delta_data(in); }
    virtual void get_full_sync_data(int peerId, PackedByteStream& out) { get_delta_data(peerId, out); }
    virtual void set_full_sync_data(PackedByteStream& /*in*/) {}
    int64_t server_tick = 0; // the tick in which the data now being read was sent

    // ---- calls to all peers in a target state, with `hereToo` also on this one ----
    void network_rpc(const Call& call, bool hereToo = false) const;
    void rpc_server(const Call& call) const { call.toHost(); }
    void rpc_or_local(int peerId, const Call& call) const { call.to(peerId); }

    // ---- the tick ----
    bool paused = false;              // sends nothing; always true outside the tree
    bool full_sync_next_tick = false; // sent once a peer has its initial data
    std::vector<int> inital_syncs;    // peers that have got their initial data
    int ticks_until_full_sync = 0;
    double _tps = 0; // ticks sent or received in the last second
    virtual void on_network_tick(int64_t tick);
    void manual_tick(); // sends at once instead of waiting for the next tick

protected:
    void markTick();
    bool hasInitialData(int peerId) const;
    void _reliable_remote_set_data(int64_t tick, Bytes bytes);

private:
    static constexpr int64_t TPS_UPDATE_TIME = 1'000'000; // microseconds
    using Taker = void (Synchronizer::*)(int64_t, Bytes);
    using Setter = void (Synchronizer::*)(PackedByteStream&);

    std::vector<std::string> targetNames() const { return target_connection_states.names(); }
    void setTargetNames(std::vector<std::string> names) {
        target_connection_states = ConnectionStates::fromNames(names);
    }
    void arrive();
    void send(Taker taker, int peerId, int64_t tick);
    void take(int64_t tick, Bytes& bytes, Setter setter);
    void _unreliable_remote_set_data(int64_t tick, Bytes bytes);
    void _remote_set_initial_data(int64_t tick, Bytes bytes);
    void _remote_set_full_sync_data(int64_t tick, Bytes bytes);

    Taker remote_data_call = nullptr;
    PackedByteStream packet; // reused each tick to save memory
    int _tps_ticks = 0;
    int64_t _tps_update;
};
