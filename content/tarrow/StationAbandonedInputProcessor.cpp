#include "content/tarrow/StationAbandonedInputProcessor.h"
#include "game/GameWorld.h"

REGISTER(StationAbandonedInputProcessor, c) {}

void StationAbandonedInputProcessor::frame(double dt) {
    if (!isLeaf || GameWorld->paused || waited >= baseCountdown) return;
    if ((waited += dt) >= baseCountdown) no_inputs();
}

bool StationAbandonedInputProcessor::wake() {
    if (std::exchange(waited, 0) >= baseCountdown) got_input();
    return false;
}
