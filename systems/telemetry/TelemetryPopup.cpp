#include "systems/telemetry/TelemetryPopup.h"
#include "engine/ui/Button.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(TelemetryPopup, c) {}

void TelemetryPopup::onBuilt() {
    descendant<Button>("ButtonAllow")->pressed.connect(this, [this] { enableOnline(); });
    descendant<Button>("ButtonOptions")->pressed.connect(this, [this] { disableOnline(); });
}
void TelemetryPopup::onReady() {
    Style->init(this);
    constexpr double FOCUS_DELAY_SECONDS = 0.5; // players who skip the intro mustn't answer by accident
    after(FOCUS_DELAY_SECONDS, [this] { InputSystem->grabFocus(descendant<Button>("ButtonOptions")); });
}
