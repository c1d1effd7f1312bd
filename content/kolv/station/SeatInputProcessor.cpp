/*
 * Gives the seat up only once, whichever of leaving and stopping comes first.
 */
#include "content/kolv/station/SeatInputProcessor.h"

REGISTER(SeatInputProcessor, c) {}

void SeatInputProcessor::leave() {
    if (left) return;
    handleStop();
    desintegrate();
}
void SeatInputProcessor::handleStop() {
    if (!std::exchange(left, true)) giveUpSeat();
}
