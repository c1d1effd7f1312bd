// Hears in a room before a run who picks up a device that nobody plays with yet. It uses nothing up.
#pragma once
#include "systems/data/Upgrade.h"
#include "systems/input/InputProcessor.h"

class MultiplayerLoadoutInputProcessor : public InputProcessor {
    NODE(MultiplayerLoadoutInputProcessor, InputProcessor)
public:
    MultiplayerLoadoutInputProcessor() { stopWithPredecessor = false; }
    Signal<int> new_device_detected, joystick_disconnected;
    std::vector<int> deviceIndices;       // each speaks up once,
    void unregisterDevice(int device_id); // until it is forgotten

    void onEnter() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent& event) override { return buttonEvent(event); }
};
