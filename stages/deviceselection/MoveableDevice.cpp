/*
 * Shows whether a device is a gamepad or a keyboard, and lets its picture bob.
 */
#include "stages/deviceselection/MoveableDevice.h"
#include "engine/render/Sprite.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"
#include <cmath>

REGISTER(MoveableDevice, c) {}

void MoveableDevice::showDevice(int deviceId) {
    child<Sprite>("Sprite2D")
        ->setTexture(
            Texture::load(Options->useGamepad(deviceId) ? "gui/gamepad_controller" : "gui/keyboard"));
    Style->init(this);
}
void MoveableDevice::frame(double dt) {
    constexpr double RADIANS_PER_SECOND = 2.5, BOBBING_HEIGHT = 1.5;
    time += dt;
    // Moves only the child sprite, so the node's own position stays free for whoever moves the
    // marker.
    child<Node2D>("Sprite2D")->setPosition({0, BOBBING_HEIGHT * std::sin(RADIANS_PER_SECOND * time)});
}
