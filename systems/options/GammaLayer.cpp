#include "systems/options/GammaLayer.h"
#include "engine/ui/ColourRect.h"
#include "game/stage/StageManager.h"
#include "systems/options/Options.h"

REGISTER(GammaLayer, c) {}

void GammaLayer::onEnter() { StageManager->stageStarted.connect(this, &GammaLayer::listenAgain); }

// Each new run clears the listeners of properties, so this layer listens again.
void GammaLayer::listenAgain() {
    for (auto event : {"options.changed", "options.screenbrightnesspreview"})
        if (!Data->isListening(this, event)) Data->listen(this, event);
    show(Options->screenBrightness);
}
void GammaLayer::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    show(key == "options.changed" ? Options->screenBrightness : newValue.real());
}

// Reading back the whole picture is slow, so the layer is off at normal brightness.
void GammaLayer::show(double brightness) {
    auto sheet = child<ColourRect>("Sheet");
    sheet->ownMaterial().shader = "gamma";
    sheet->ownMaterial().set("gamma", brightness);
    setVisible(brightness != 1);
}
