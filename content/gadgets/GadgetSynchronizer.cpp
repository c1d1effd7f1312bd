/*
 * Passes a gadget's state between its scene root and the network stream. On the host, a change
 * only sets a flag, so several changes before the next tick lead to one sync.
 */
#include "content/gadgets/GadgetSynchronizer.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"

REGISTER(GadgetSynchronizer, c) {}

void GadgetSynchronizer::onReady() {
    gadget = as<GadgetState>(sceneRoot());
    // Clients need the gadget too, to apply what they receive, but don't listen for its changes.
    if (!Network->is_server()) return;
    if (!gadget)
        return Logger->error("GadgetSynchronizer at " + treePath() +
                             " is parented to a gadget without a state_changed signal and cannot function.");
    gadget->state_changed.connect(this, [this] { full_sync_next_tick = true; });
}

void GadgetSynchronizer::get_initial_data(int, PackedByteStream& out) {
    if (gadget) gadget->get_gadget_state(out);
}
void GadgetSynchronizer::set_initial_data(PackedByteStream& in) {
    if (gadget) gadget->set_gadget_state(in);
}
