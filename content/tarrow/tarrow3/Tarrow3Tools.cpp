// Where its blades, its rope and its load come in. It has none of them yet: its keys for them do nothing.
#include "content/tarrow/tarrow3/Tarrow3.h"

// ---- keys ----

void Tarrow3::throwHook() {}
void Tarrow3::releaseHookInput() {}
void Tarrow3::enableHookDetach() {}
void Tarrow3::disableHookDetach() {}
void Tarrow3::onThrowPressed() {}
void Tarrow3::throwShuriken() {}
void Tarrow3::startAutoShoot() {}
bool Tarrow3::deploySingleCarrier() { return false; }

// ---- its load ----

bool Tarrow3::canCarry(const Carryable&) const {
    return Data->ofOr(playerId, ".tarrow3.carrylimit", 0).real() > 0;
}

// ---- each step ----

void Tarrow3::_auto_deploy_carrier_on_kolv_entry() {}
void Tarrow3::automaticPickup() {}
void Tarrow3::updateCarry() {}
void Tarrow3::update_chains(double) {}
void Tarrow3::_handle_auto_kunai_ready() {}
void Tarrow3::leaveHeldDriller() {}
bool Tarrow3::isThrowing() const { return false; }
void Tarrow3::_update_hook_camera(double) {}
bool Tarrow3::swingOnChain(double) { return false; }
void Tarrow3::_update_trajectory_prediction() {}
void Tarrow3::_update_aim_indicator(double) {}
