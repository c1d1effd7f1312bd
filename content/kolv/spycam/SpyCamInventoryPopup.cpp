#include "content/kolv/spycam/SpyCamInventoryPopup.h"
#include "content/hud/HudElement.h"
#include "engine/scene/Tween.h"

REGISTER(SpyCamInventoryPopup, c) {}

namespace {
constexpr double COMES = 2, FADE = 0.2, ENDS = 0.31; // seconds
}

void SpyCamInventoryPopup::setTeam(const std::string& teamId) {
    for (auto name : {"Inventory", "HealthMeter"}) {
        auto element = child<HudElement>(name);
        element->teamId = teamId;
        element->init();
    }
}

void SpyCamInventoryPopup::moveIn() {
    setOpacity(0);
    fadeTo(1, COMES);
}
void SpyCamInventoryPopup::moveOut(bool frees) {
    fadeTo(0);
    if (frees) after(FADE + ENDS, [this] { free(); });
}
void SpyCamInventoryPopup::fadeTo(double to, double later) {
    if (fade) fade->kill();
    fade = &tween().feed(opacity(), to, FADE, [this](double now) { setOpacity(now); }).delay(later);
}
