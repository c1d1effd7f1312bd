/*
 * Centres the view on the average position of the local Tarrows and zooms out as the two farthest
 * apart move away from each other.
 */
#include "stages/deviceselection/DeviceSelectionCamera.h"
#include "game/Tarrows.h"

REGISTER(DeviceSelectionCamera, c) {}

void DeviceSelectionCamera::frame(double dt) {
    constexpr double NEAREST_ZOOM = 4, FARTHEST_ZOOM = 0.5, CLOSE_TOGETHER_PIXELS = 300,
                     PIXELS_PER_ZOOM_STEP = 250;
    processShake(dt);
    auto& local = Tarrows->local.getAll();
    // Without players the average would divide by zero, so the camera stays where it is.
    if (local.empty()) return;
    Vec2 sum;
    double apart = 0;
    for (Tarrow* tarrow : local) {
        sum += tarrow->position();
        for (Tarrow* other : local) apart = std::max(apart, tarrow->position().distanceTo(other->position()));
    }
    setPosition(sum / double(local.size()));
    // Up to 300 pixels apart the zoom is 4; at 800 it is 4 - 500 / 250 = 2, and from 1175 on it
    // stays at 0.5.
    setZoom(Vec2::ONE * std::max(FARTHEST_ZOOM, NEAREST_ZOOM - std::max(0.0, apart - CLOSE_TOGETHER_PIXELS) /
                                                                   PIXELS_PER_ZOOM_STEP));
}
