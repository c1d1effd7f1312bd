// Keeps a gadget the same on all peers by sending its whole state whenever that has changed, at most once a
// tick. Who joins later gets the present one first.
//
//   class Press : public CellarGadget, public GadgetState { ... };
//   Synchronizer: { class: GadgetSynchronizer, target_connection_states: [LEVEL_STAGE_SYNC] }
//
// Calls through it (`network_rpc`) reach the same peers.
#pragma once
#include "systems/network/Synchronizer.h"

struct GadgetState {
    virtual ~GadgetState() = default;
    Signal<> state_changed; // heard on the host
    virtual void get_gadget_state(PackedByteStream& out) const = 0;
    virtual void set_gadget_state(PackedByteStream& in) = 0; // all of it, or nothing if it is cut short
};

class GadgetSynchronizer : public Synchronizer {
    NODE(GadgetSynchronizer, Synchronizer)
public:
    Weak<GadgetState> gadget; // the root of its scene

    void onReady() override;
    void get_delta_data(int, PackedByteStream&) override {}
    void get_initial_data(int, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;
    void get_full_sync_data(int peerId, PackedByteStream& out) override { get_initial_data(peerId, out); }
    void set_full_sync_data(PackedByteStream& in) override { set_initial_data(in); }
};
