/*
 * Offers three fixed elements in the popup and changes the palette at each timeout of a timer. The
 * popup's proceed closes the PopupInput, and its signal stopping frees the popup.
 */
#include "sandbox/UnlockablesSandbox.h"
#include "content/gamemode/unlockables/UnlockablesPopup.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Timer.h"
#include "game/GameWorld.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/PopupInput.h"
#include "systems/style/Style.h"

REGISTER(UnlockablesSandbox, c) {}

void UnlockablesSandbox::onReady() {
    GameWorld->unlockedElements.clear();
    GameWorld->unlockableElements = {"repellent", "prestige", "shield-battle2"};
    Audio->sound("gui_select");
    auto popup = add(makeScene<UnlockablesPopup>("content/gamemode/unlockables/UnlockablesPopup"));
    auto keys = PopupInput::makeFor(popup);
    popup->proceed.connect(keys, &PopupInput::close);
    keys->stopping.connect(popup, [popup] { popup->free(); });
    keys->integrate(this);
    child<Timer>("PaletteTimer")->timeout.connect(this, &UnlockablesSandbox::changePalette);
}

void UnlockablesSandbox::changePalette() {
    constexpr int SHOWN_LANDS = 5;
    Random& dice = Program::current->random;
    // Draws a world first, then one of its palettes, so a palette of a world with few of them
    // comes up more often. A world without an entry leaves the present palette.
    auto palettes =
        Data->gameProperties.find("palettes.", "world" + std::to_string(dice.whole(1, SHOWN_LANDS)));
    if (palettes) Style->setPalette(dice.pick(palettes->as<std::vector<std::string>>()));
}
