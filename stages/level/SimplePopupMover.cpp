/*
 * Moves a panel up into place and down out of it, with isIn making repeated calls harmless.
 */
#include "stages/level/SimplePopupMover.h"

REGISTER(SimplePopupMover, c) {}

void SimplePopupMover::onReady() { setPosition({position().x, position().y + size().y}); }

void SimplePopupMover::moveIn(double moveOutAfter) {
    if (std::exchange(isIn, true)) return;
    show();
    if (moveOutAfter > 0) after(moveOutAfter, [this] { moveOut(); });
    slideTo({position().x, shownPlace().y}, 0.3, Way::Out, 2);
}
void SimplePopupMover::moveOut() {
    // A panel that never moved in is not deleted by this call either.
    if (!std::exchange(isIn, false)) return;
    slideTo({position().x, outerSize().y}, 0.3, Way::In);
    // Longer than the slide of 0.3 seconds, so the panel is out of sight before it goes.
    after(0.5, [this] { free(); });
}
