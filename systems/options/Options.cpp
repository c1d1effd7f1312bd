#include "systems/options/Options.h"
#include "engine/scene/Program.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/input/InputSystem.h"
#include "systems/options/TarrowInputSettings.h"

REGISTER(OptionsService, c) {}

bool OptionsService::useGamepad(int deviceId) const {
    bool alone = !GameWorld->isSplitScreen() || deviceId == ANY_DEVICE;
    return alone ? singleplayerUseGamepad : deviceId > 0;
}

void OptionsService::setUseGamepad(bool use, int pad) {
    if (GameWorld->isSplitScreen()) return;
    if (use == singleplayerUseGamepad && pad == lastGamepadDeviceId) return;
    if (use) GameWorld->setShowMouse(false);
    lastGamepadDeviceId = pad;
    if (std::exchange(singleplayerUseGamepad, use) == use) return;
    tree().each<GamepadListener>("gamepadListeners", [](auto& listener) { listener.onInputMethodChanged(); });
    InputSystem->getLastChild()->becameLeaf();
}

bool OptionsService::isAutoSwitchingGamepads() const {
    return !Tarrows->isLocalMultiplayer() && tryAutoSwitchGamepad;
}

OptionsService::InputSettings OptionsService::getInputSettingsForTarrow(const Tarrow& tarrow,
                                                                        bool for_mouse) {
    auto& known = tarrowInputSettings[tarrow.techId + (for_mouse ? ".Mouse" : ".Gamepad")];
    if (!known)
        known =
            std::make_shared<TarrowInputSettings>(TarrowInputSettings::standard(tarrow.techId, for_mouse));
    return known;
}
