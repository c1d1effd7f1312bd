#include "systems/telemetry/TelemetryPopup.h"
#include "engine/ui/Button.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(TelemetryPopup, c) {}

void TelemetryPopup::onBuilt() {
    descendant<Button>("ButtonAllow")->pressed.connect(this, [this] { enable_online(); });
    descendant<Button>("ButtonOptions")->pressed.connect(this, [this] { disable_online(); });
}
void TelemetryPopup::onReady() {
    Style->init(this);
    constexpr double HANDS_OFF = 0.5; // whoever still skips what came before agrees to nothing
    after(HANDS_OFF, [this] { InputSystem->grabFocus(descendant<Button>("ButtonOptions")); });
}
