#include "content/kolv/station/StationPopup.h"
#include "systems/style/Style.h"

REGISTER(StationPopup, c) {}

static constexpr double SLIDE = 0.3, WAIT = 0.3, GONE = 0.5; // seconds

void StationPopup::onReady() {
    Style->init(this);
    setPosition(outside());
}

void StationPopup::moveIn(bool delay) {
    if (!std::exchange(isIn, true)) slideTo(shownPlace(), SLIDE, Way::Out, delay ? WAIT : 0);
}
// During a battle it is out already when its player has to leave the seat.
void StationPopup::moveOut(bool freeOnMovedOut) {
    if (std::exchange(isIn, false)) slideTo(outside(), SLIDE, Way::In);
    if (freeOnMovedOut) after(GONE, [this] { free(); });
}
