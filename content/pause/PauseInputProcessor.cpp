#include "content/pause/PauseInputProcessor.h"
#include "content/pause/PauseMenu.h"

REGISTER(PauseInputProcessor, c) {}

PauseInputProcessor* PauseInputProcessor::makeFor(PauseMenu* menu, int deviceId) {
    constexpr double TIME_TO_GO = 0.3;
    auto keys = make<PauseInputProcessor>();
    keys->deviceId = menu->deviceId = deviceId;
    keys->globalInput = keys->blockAllKeys = true;
    keys->popup = menu;
    keys->stopping.connect(menu, [menu] { menu->fadeOut(TIME_TO_GO); });
    menu->close.connect(keys, &InputProcessor::desintegrate);
    return keys;
}

// Not even the cheats come through.
bool PauseInputProcessor::buttonEvent(const InputEvent& event) {
    return Super::buttonEvent(event) || blockAllKeys;
}
