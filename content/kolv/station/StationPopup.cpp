#include "content/kolv/station/StationPopup.h"
#include "systems/style/Style.h"

REGISTER(StationPopup, c) {}

static constexpr double SLIDE_SECONDS = 0.3, DELAY_SECONDS = 0.3, FREE_AFTER_SECONDS = 0.5;

void StationPopup::onReady() {
    Style->init(this);
    setPosition(outside());
}

void StationPopup::moveIn(bool delay) {
    if (!std::exchange(isIn, true)) slideTo(shownPlace(), SLIDE_SECONDS, Way::Out, delay ? DELAY_SECONDS : 0);
}
// Slides out of the picture, unless it is outside already, as during a battle.
void StationPopup::moveOut(bool freeOnMovedOut) {
    if (std::exchange(isIn, false)) slideTo(outside(), SLIDE_SECONDS, Way::In);
    if (freeOnMovedOut) after(FREE_AFTER_SECONDS, [this] { free(); });
}

std::string StationPopup::actionAt(Vec2 pointer) const {
    // The first part of each hint is the sign of its key, named after the action.
    for (auto& hint : child("Hints")->children())
        if (as<Control>(hint.get())->shownArea().contains(pointer)) return hint->children()[0]->name();
    return "";
}
