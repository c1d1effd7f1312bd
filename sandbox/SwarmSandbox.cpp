/*
 * Moves the swarm node by 150 units a second for each axis, whatever the frame rate.
 */
#include "sandbox/SwarmSandbox.h"
#include "content/monster/swarm/Swarm.h"
#include "engine/input/Input.h"

REGISTER(SwarmSandbox, c) {}

void SwarmSandbox::frame(double dt) {
    constexpr double SPEED = 150;
    // Opposite keys held together cancel out: 1 - 1 = 0.
    auto axis = [](auto less, auto more) { return int(input().isHeld(more)) - int(input().isHeld(less)); };
    Vec2 direction(axis("ui_left", "ui_right"), axis("ui_up", "ui_down"));
    child<Swarm>("Swarm")->move(direction * (dt * SPEED));
}
