/*
 * Turns toward `target`, which must be set beforehand, plays once and frees itself.
 */
#include "content/tarrow/carryline/CarrylineBreak.h"
#include "systems/style/Style.h"

REGISTER(CarrylineBreak, c) {}

void CarrylineBreak::onReady() {
    lookAt(target);
    Style->init(this);
    finished.connect(this, &CarrylineBreak::free);
    restart("default");
}
