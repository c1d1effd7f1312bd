/*
 * Passes presses of two buttons on as two signals, but drops them until the reading time that
 * starts in onReady is over.
 */
#include "systems/telemetry/TelemetryPopup.h"
#include "engine/ui/Button.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(TelemetryPopup, c) {}

void TelemetryPopup::onBuilt() {
    for (auto [name, answer] : {std::pair("ButtonAllow", &enableOnline), {"ButtonOptions", &disableOnline}})
        descendant<Button>(name)->pressed.connect(this, [this, answer = answer] {
            if (reading.isOver()) (*answer)();
        });
}
void TelemetryPopup::onReady() {
    Style->init(this);
    reading.begin();
    constexpr double FOCUS_DELAY_SECONDS = 0.5; // players who skip the intro mustn't answer by accident
    // The focused button emits disableOnline, so accepting without moving the focus declines.
    after(FOCUS_DELAY_SECONDS, [this] { InputSystem->grabFocus(descendant<Button>("ButtonOptions")); });
}
