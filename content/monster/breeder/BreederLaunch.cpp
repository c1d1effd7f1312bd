/*
 * Throws a small spinning picture from below the node's origin to a point far out along
 * `launchRotation`, growing as it goes, then signals its end and frees itself.
 */
#include "content/monster/breeder/BreederLaunch.h"
#include "engine/math/Easing.h"
#include "engine/scene/Program.h"
#include "systems/style/Style.h"

REGISTER(BreederLaunch, c) { c.field("launch_rotation", &BreederLaunch::launchRotation); }

void BreederLaunch::onReady() { Style->init(this); }
void BreederLaunch::start() {
    auto& random = Program::current->random;
    double x = random.real(-20, 20);
    from = {x, random.real(400, 800)};
    turn = PI * random.real(5, 7) * (random.chance(0.5) ? -1 : 1);
    time = 0;
}
void BreederLaunch::frame(double dt) {
    constexpr double FLIGHT_SECONDS = 5, FLIGHT_LENGTH = 1300;
    if (time < 0) return;
    time = std::min(time + dt, FLIGHT_SECONDS);
    // The sine eases in, so place and scale change slowly at first, while the spin stays even.
    double share = time / FLIGHT_SECONDS, near = eased(share, Easing::Sine, Way::In);
    auto sprite = child<Node2D>("Sprite2D");
    sprite->setPosition(from.lerp(Vec2(0, -FLIGHT_LENGTH).rotated(launchRotation), near));
    sprite->setScale(Vec2(1, 1) * lerp(0.1, 1, near));
    sprite->setRotation(turn * share);
    if (share < 1) return;
    // Signalled before it is freed, so listeners can still use the node.
    animationFinished();
    free();
}
