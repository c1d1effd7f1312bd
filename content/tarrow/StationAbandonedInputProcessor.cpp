/*
 * Adds up unpaused time while it is the leaf and signals once when the countdown is reached; input
 * restarts the count.
 */
#include "content/tarrow/StationAbandonedInputProcessor.h"
#include "game/GameWorld.h"

REGISTER(StationAbandonedInputProcessor, c) {}

void StationAbandonedInputProcessor::frame(double dt) {
    if (!isLeaf || GameWorld->paused || waited >= baseCountdown) return;
    if ((waited += dt) >= baseCountdown) noInputs();
}

bool StationAbandonedInputProcessor::wake() {
    if (std::exchange(waited, 0) >= baseCountdown) gotInput();
    return false;
}
