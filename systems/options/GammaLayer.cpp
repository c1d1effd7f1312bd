#include "systems/options/GammaLayer.h"
#include "engine/ui/ColourRect.h"
#include "game/stage/StageManager.h"
#include "systems/options/Options.h"

REGISTER(GammaLayer, c) {}

void GammaLayer::onEnter() { StageManager->stage_started.connect(this, &GammaLayer::listenAgain); }

// A new run has forgotten all who listen.
void GammaLayer::listenAgain() {
    for (auto event : {"options.changed", "options.screenbrightnesspreview"})
        if (!Data->isListening(this, event)) Data->listen(this, event);
    show(Options->screenBrightness);
}
void GammaLayer::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    show(key == "options.changed" ? Options->screenBrightness : newValue.real());
}

// It reads all that was drawn, so it is not there where it changes nothing.
void GammaLayer::show(double brightness) {
    auto sheet = child<ColourRect>("Sheet");
    sheet->ownMaterial().shader = "gamma";
    sheet->ownMaterial().set("gamma", brightness);
    setVisible(brightness != 1);
}
