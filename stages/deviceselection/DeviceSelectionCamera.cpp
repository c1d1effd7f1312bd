#include "stages/deviceselection/DeviceSelectionCamera.h"
#include "game/Tarrows.h"

REGISTER(DeviceSelectionCamera, c) {}

void DeviceSelectionCamera::frame(double dt) {
    constexpr double NEAREST = 4, FARTHEST = 0.5, TOGETHER = 300, A_STEP_AWAY = 250; // pixels
    process_shake(dt);
    auto& local = Tarrows->local.getAll();
    if (local.empty()) return;
    Vec2 sum;
    double apart = 0;
    for (Tarrow* tarrow : local) {
        sum += tarrow->position();
        for (Tarrow* other : local) apart = std::max(apart, tarrow->position().distanceTo(other->position()));
    }
    setPosition(sum / double(local.size()));
    setZoom(Vec2::ONE * std::max(FARTHEST, NEAREST - std::max(0.0, apart - TOGETHER) / A_STEP_AWAY));
}
