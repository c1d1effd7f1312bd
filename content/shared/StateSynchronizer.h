// Keeps a thing the same on all peers: who joins gets what it keeps, and so does everybody after a change, at
// most once a tick. Stands in the thing's scene, right below its root:
//   class Farm : public CellarGadget { ... };  // is Saveable, and SharedUse if players use it
//   Synchronizer: { class: StateSynchronizer, target_connection_states: [LEVEL_STAGE_SYNC] }
// Calls of the thing itself reach the same peers by `network_rpc`.
#pragma once
#include "systems/network/Synchronizer.h"

struct SharedUse;

class StateSynchronizer : public Synchronizer {
    NODE(StateSynchronizer, Synchronizer)
public:
    void changed() { full_sync_next_tick = true; }       // on the host
    void request_state();                                // a remote call to the host, by a peer that lacks it
    void request(const std::string& playerId, int what); // a press, to the host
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
