/*
 * Keeps a list of the devices heard so far and signals the first real input of each. When a pad is
 * unplugged, it leaves the list, so its next input is announced again. Events always go on to
 * others, as buttonEvent returns false on both paths.
 */
#include "stages/loadout/MultiplayerLoadoutInputProcessor.h"
#include "engine/input/Input.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include <cmath>

REGISTER(MultiplayerLoadoutInputProcessor, c) {}

void MultiplayerLoadoutInputProcessor::onEnter() {
    input().padChanged.connect(this, [this](int pad, bool connected) {
        if (connected) return;
        unregisterDevice(pad + 1);
        joystickDisconnected(pad + 1);
    });
}

void MultiplayerLoadoutInputProcessor::unregisterDevice(int deviceId) { std::erase(deviceIndices, deviceId); }

// On a handheld device the touch screen sends mouse clicks and the menu button sends Escape: neither is a new
// player.
static bool isGhost(const InputEvent& event) {
    return Platform->runningOnHandheldDevice() &&
           (event.kind == InputEvent::Kind::MouseButton || event.key == Key::Escape);
}

bool MultiplayerLoadoutInputProcessor::buttonEvent(const InputEvent& event) {
    // An axis counts once it is beyond the dead zone in either direction: with a zone of 0.3, -0.5
    // counts and 0.1 doesn't.
    bool counts = event.kind == InputEvent::Kind::PadAxis
                      ? std::fabs(event.value) > Options->gamepadStickDeadZone
                      : event.pressed && !event.repeat;
    int device = event.device();
    if (!counts || isGhost(event) || std::ranges::find(deviceIndices, device) != deviceIndices.end())
        return false;
    deviceIndices.push_back(device);
    newDeviceDetected(device);
    return false;
}
