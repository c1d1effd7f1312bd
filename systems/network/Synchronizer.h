// Keeps an object the same on all peers. A class of its own says what travels; it stands in the object's
// scene, which has the same name and place everywhere:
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
// The peer with authority over it writes, once a tick and for each peer in a target state: on that peer's
// first tick the initial data, from then on the delta, ahead of it a full sync whenever one is due. What
// stays empty is not sent. Unless `reliable`, a lost delta is made good by the next one.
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
    bool reliable = false; // the deltas; read once, in the tree
    bool periodic_full_syncs = false;
    int ticks_between_full_sync = 300;

    // ---- what travels ----
    virtual void prepare_data() {} // once a tick, for all peers
    virtual void get_delta_data(int /*peerId*/, PackedByteStream& /*out*/) {}
    virtual void set_delta_data(PackedByteStream& /*in*/) {}
    virtual void get_initial_data(int peerId, PackedByteStream& out) { get_delta_data(peerId, out); }
    virtual void set_initial_data(PackedByteStream& in) { set_delta_data(in); }
    virtual void get_full_sync_data(int peerId, PackedByteStream& out) { get_delta_data(peerId, out); }
    virtual void set_full_sync_data(PackedByteStream& /*in*/) {}
    int64_t server_tick = 0; // when the data that is being set left its sender

    // ---- actions: they run here, if wanted, and on every peer in a target state ----
    void network_rpc(const Call& call, bool hereToo = false) const;
    void rpc_server(const Call& call) const { call.toHost(); }
    void rpc_or_local(int peerId, const Call& call) const { call.to(peerId); }

    // ---- the tick ----
    bool paused = false;              // neither sends nor counts; always so outside the tree
    bool full_sync_next_tick = false; // waits for a peer that has its initial data
    std::vector<int> inital_syncs;    // the peers that have had theirs, for ever
    int ticks_until_full_sync = 0;
    double _tps = 0; // ticks in the last second, sent or received
    virtual void on_network_tick(int64_t tick);
    void manual_tick(); // now, without waiting for the next one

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
    PackedByteStream packet; // its memory serves every tick
    int _tps_ticks = 0;
    int64_t _tps_update;
};
