/*
 * Fits the popup area to the screen at the chosen scale and sets up the small labels. A probe
 * reports size changes to fitArea(), which onReady() also calls once for the start.
 */
#include "stages/level/LevelCanvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(LevelCanvas, c) {}

void LevelCanvas::onBuilt() {
    areaLimiter = child<Control>("AreaLimiter");
    sizeProbe = child<Control>("SizeProbe");
    sizeProbe->resized.connect(this, &LevelCanvas::fitArea);
}
void LevelCanvas::onReady() {
    Style->init(this);
    fitArea();
    showNotice();
    for (auto label : {"GamepadLabel", "TimeLabel"})
        if (!GameWorld->devMode) child(label)->free();
}

void LevelCanvas::addPopup(Node* popup) { areaLimiter->add(popup); }

void LevelCanvas::fitArea() {
    // The size is divided by the scale that is applied: at 2, a probe of 1920 by 1080 gives 960 by
    // 540, which fills the screen again.
    areaLimiter->setScale(Vec2::ONE * scaling);
    areaLimiter->setSize(sizeProbe->size() / scaling);
}

// Shows the tester's name, so that leaked pictures can be traced.
void LevelCanvas::showNotice() {
    auto notice = child<Control>("NoStreamContainer");
    notice->setVisible(GameWorld->buildType == Const::PLAYTEST);
    auto label = notice->descendant<Label>("NoStreamLabel");
    std::string name = Platform->getUsername(); // "" without a store
    // The finished text contains a name and must not be looked up as a key again.
    label->setTranslates(false);
    label->setText(translated(label->text()) + " " + (name.empty() ? Platform->getUserId() : name) + ".");
}
