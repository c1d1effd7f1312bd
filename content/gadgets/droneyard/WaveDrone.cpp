/*
 * Flies a drone toward a goal and back to the place where it entered. A subclass such as
 * ParasiteDrone moves the goal and calls fly() in each step; isHome() can become true only after
 * returnToOrigin().
 */
#include "content/gadgets/droneyard/WaveDrone.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/style/Style.h"

REGISTER(WaveDrone, c) {}

void WaveDrone::onBuilt() { sprite = child<AnimatedSprite>("Sprite"); }
void WaveDrone::onReady() {
    origin = position();
    // Keeps a goal that was set earlier; the zero vector counts as not set.
    if (goalPos == Vec2()) goalPos = origin;
    join(teamId + "-battle_drones"), join("lostL");
    sprite->setScale(Vec2::ONE * (1 + buff));
    Style->init(this);
}

void WaveDrone::returnToOrigin() {
    returning = true;
    goalPos = origin;
}
bool WaveDrone::isHome() const {
    constexpr double HOME_DISTANCE = 3;
    return returning && way().length() < HOME_DISTANCE;
}

// The drone slows down toward its goal, as its speed is limited by the distance.
void WaveDrone::fly(double speed, double acceleration, double dt) {
    velocity = velocity.lerp(way().limitLength(speed), acceleration * dt);
    setPosition(position() + velocity * dt);
}
