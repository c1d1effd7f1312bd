/*
 * Points the stock and health elements at one team and fades the whole panel in and out.
 */
#include "content/kolv/spycam/SpyCamInventoryPopup.h"
#include "content/hud/HudElement.h"
#include "engine/scene/Tween.h"

REGISTER(SpyCamInventoryPopup, c) {}

namespace {
constexpr double SHOW_DELAY_SECONDS = 2, FADE_SECONDS = 0.2, FREE_DELAY_SECONDS = 0.31;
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
    fadeTo(1, SHOW_DELAY_SECONDS);
}
void SpyCamInventoryPopup::moveOut(bool frees) {
    fadeTo(0);
    // Frees the panel after 0.51 seconds, well after the 0.2 second fade.
    if (frees) after(FADE_SECONDS + FREE_DELAY_SECONDS, [this] { free(); });
}
void SpyCamInventoryPopup::fadeTo(double to, double later) {
    // Otherwise a fade-in still waiting for its delay could bring the panel back during `moveOut`.
    if (fade) fade->kill();
    fade = &tween().feed(opacity(), to, FADE_SECONDS, [this](double now) { setOpacity(now); }).delay(later);
}
