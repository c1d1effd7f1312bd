// Reports input from devices that have no player yet, in the rooms before a run. It passes all events on.
#pragma once
#include "systems/data/Upgrade.h"
#include "systems/input/InputProcessor.h"

class MultiplayerLoadoutInputProcessor : public InputProcessor {
    NODE(MultiplayerLoadoutInputProcessor, InputProcessor)
public:
    MultiplayerLoadoutInputProcessor() { stopWithPredecessor = false; }
    Signal<int> new_device_detected, joystick_disconnected;
    std::vector<int> deviceIndices;       // devices already reported, as each is reported once
    void unregisterDevice(int device_id); // lets this device be reported again

    void onEnter() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent& event) override { return buttonEvent(event); }
};
