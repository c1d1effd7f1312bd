/*
 * Offers either a check box that sets Options->enableCrossplay or, with the feature
 * system_crossplay_option, a button that shows the present state. That state may change while the
 * title is open, so frame() reads it anew. Only the button needs this, hence setFraming().
 */
#include "stages/title/CrossplayChoice.h"
#include "engine/ui/Toggle.h"
#include "game/GameWorld.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/options/Options.h"

REGISTER(CrossplayChoice, c) {}

void CrossplayChoice::onBuilt() {
    child<CheckBox>("CrossplayCheckBox")->changed.connect(this, [](bool on) {
        Audio->sound("gui_select");
        Options->enableCrossplay = on;
    });
}
void CrossplayChoice::onReady() {
    bool isSystems(BuildCustomization->hasFeature("system_crossplay_option"));
    // Silently, as `changed` would play the click sound when the panel opens.
    child<CheckBox>("CrossplayCheckBox")->setOnSilently(Options->enableCrossplay);
    child<Control>("CrossplayCheckBox")->setVisible(!isSystems);
    child<Control>("CrossplayButton")->setVisible(isSystems);
    setFraming(isSystems);
}
void CrossplayChoice::frame(double) {
    child<Label>("CrossplayButton")
        ->setText(GameWorld->isCrossplayEnabled() ? "multiplayer.host.crossplay.enabled"
                                                  : "multiplayer.host.crossplay.disabled");
}
