// Reports each device at its first input in the rooms before a run, as a new player may use it. Passes all
// events on.
#pragma once
#include "systems/data/Upgrade.h"
#include "systems/input/InputProcessor.h"

class MultiplayerLoadoutInputProcessor : public InputProcessor {
    NODE(MultiplayerLoadoutInputProcessor, InputProcessor)
public:
    MultiplayerLoadoutInputProcessor() { stopWithPredecessor = false; }
    Signal<int> newDeviceDetected, joystickDisconnected;
    std::vector<int> deviceIndices;      // devices that were already reported
    void unregisterDevice(int deviceId); // the device's next input is reported again

    void onEnter() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent& event) override { return buttonEvent(event); }
};
