/*
 * Throws a piece upward at a random angle and steers its end with one timer that serves twice.
 * While the piece isn't active, touching the ground has no effect; a timeout of TimerStart makes
 * it active. The next touch freezes it and starts the same timer again, whose timeout then stops
 * the smoke and starts the removal.
 */
#include "content/weapons/artillery/effects/SmoketrailDebris.h"
#include "engine/render/Particles.h"
#include "engine/scene/Timer.h"
#include "systems/style/Style.h"

REGISTER(SmoketrailDebris, c) {}

namespace {
constexpr double SPIRAL_RADIANS_PER_SECOND = 10, SPIRAL_RADIUS = 2;
constexpr double LONGEST_FLIGHT_SECONDS = 10; // where things fall up, it never lands
} // namespace

void SmoketrailDebris::onBuilt() {
    smoke = child<Node2D>("Smoke");
    startTimer = child<Timer>("TimerStart");
    startTimer->timeout.connect(this, &SmoketrailDebris::startTimeOver);
    child<Timer>("TimerRemove")->timeout.connect(this, &SmoketrailDebris::free);
    touched.connect(this, &SmoketrailDebris::land);
}
void SmoketrailDebris::onReady() {
    Style->init(this);
    Random& dice = Program::current->random;
    double angle = dice.real(-0.9, 0.9), strength = dice.real(80, 240);
    impulse(Vec2::UP.rotated(angle) * (strength * speed));
    after(LONGEST_FLIGHT_SECONDS, [this] { free(); });
}

void SmoketrailDebris::frame(double dt) {
    rot = wrap(rot + SPIRAL_RADIANS_PER_SECOND * dt, 0, TAU);
    smoke->setPosition(Vec2::fromAngle(rot) * SPIRAL_RADIUS);
}

void SmoketrailDebris::startTimeOver() {
    if (!std::exchange(active, true)) return;
    as<Particles>(smoke)->setEmitting(false);
    child<Timer>("TimerRemove")->start();
}
void SmoketrailDebris::land() {
    // The landed flag keeps further contacts from starting the timer anew and delaying the end.
    if (!active || std::exchange(landed, true)) return;
    later([this] { setFrozen(true); });
    startTimer->start(Program::current->random.real(0.3, 0.6));
}
