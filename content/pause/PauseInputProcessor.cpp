/*
 * Ties the pause menu to the processor that holds its keys: the menu's close signal ends the
 * processor, and the end of the processor, however it comes about, fades the menu out.
 */
#include "content/pause/PauseInputProcessor.h"
#include "content/pause/PauseMenu.h"

REGISTER(PauseInputProcessor, c) {}

PauseInputProcessor* PauseInputProcessor::makeFor(PauseMenu* menu, int deviceId) {
    constexpr double FADE_OUT_SECONDS = 0.3;
    auto keys = make<PauseInputProcessor>();
    keys->deviceId = menu->deviceId = deviceId;
    keys->globalInput = keys->blockAllKeys = true;
    keys->popup = menu;
    keys->stopping.connect(menu, [menu] { menu->fadeOut(FADE_OUT_SECONDS); });
    menu->close.connect(keys, &InputProcessor::desintegrate);
    return keys;
}

// While the menu is open even the key for cheats does nothing.
bool PauseInputProcessor::buttonEvent(const InputEvent& event) {
    return Super::buttonEvent(event) || blockAllKeys;
}
