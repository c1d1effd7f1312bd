// Keeps a thing the same on all peers. It sends the thing's state to joining peers, and to all peers after a
// change, at most once a tick. It is a child of the root of the thing's scene:
//   class Farm : public CellarGadget { ... };  // is Saveable, and SharedUse if players use it
//   Synchronizer: { class: StateSynchronizer, target_connection_states: [LEVEL_STAGE_SYNC] }
// `network_rpc` sends the thing's own remote calls to the same peers.
#pragma once
#include "systems/network/Synchronizer.h"

struct SharedUse;

class StateSynchronizer : public Synchronizer {
    NODE(StateSynchronizer, Synchronizer)
public:
    void changed() { full_sync_next_tick = true; } // call this on the host
    void request_state();                          // a remote call to the host, from a peer without the state
    void request(const std::string& playerId, int what); // sends a use to the host
    void onReady() override;

    void get_delta_data(int, PackedByteStream&) override {}
    void get_initial_data(int peerId, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;
    void get_full_sync_data(int peerId, PackedByteStream& out) override { get_initial_data(peerId, out); }
    void set_full_sync_data(PackedByteStream& in) override { set_initial_data(in); }

private:
    SharedUse* usedThing() const;
    bool isShared() const;
    void request_use(std::string playerId, int what);
    void remote_used(std::string playerId, int what);
    void remote_refused(std::string playerId, int what);
};
