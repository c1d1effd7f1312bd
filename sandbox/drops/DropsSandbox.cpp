/*
 * While f4 is held, each frame spawns one piece of iron at a random spot, up to 50 away from
 * firstPlace on each axis.
 */
#include "sandbox/drops/DropsSandbox.h"
#include "content/map/drops/Drops.h"
#include "engine/input/Input.h"
#include "game/Level.h"

REGISTER(DropsSandbox, c) {}

void DropsSandbox::frame(double) {
    constexpr double MOST_DISTANCE = 50;
    if (!input().isHeld("f4")) return;
    Random& dice = Program::current->random;
    double x = dice.real(-MOST_DISTANCE, MOST_DISTANCE), y = dice.real(-MOST_DISTANCE, MOST_DISTANCE);
    Level->drops->networkSpawn({.type = "iron", .position = firstPlace() + Vec2(x, y)});
}
