/*
 * Moves a crystal up and down and fits its look to the weapon's power. setPower changes the
 * pictures and stores a new resting depth, while frame does all the movement. start and stop only
 * set a countdown, a goal and a speed, which frame then reads. y grows downwards, so the raised
 * position is the smaller number.
 */
#include "content/weapons/tesla/ring/Kolv4_Ring.h"
#include "content/kolv/Kolv.h"
#include "content/weapons/tesla/TeslaPolarFx.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"

REGISTER(Kolv4_Ring, c) {}

namespace {
constexpr double START_DELAY_SECONDS = 0.8, RISING_RATE = 4, SINKING_RATE = 6, BOBBING_HEIGHT = 5;
struct Strength {
    double particleScale;
    int particleAmount;
    double idlePosition, polarSize;
};
constexpr Strength LEVELS[] = {
    {0.4, 2, 0, 1.2}, {0.6, 3, 3, 1.4}, {0.9, 4, 8, 2}, {1.4, 6, 16, 2.6}, {2, 8, 28, 3.6}};
} // namespace

void Kolv4_Ring::init(const std::string& team) {
    teamId = team;
    Data->follow(this, teamId + ".tesla.powervfx", &Kolv4_Ring::setPower);
    child<Node2D>("CrystalCenter")->setPosition({0, restHeight()});
}

void Kolv4_Ring::setPower(int power) {
    power = clamp(power, 0, 4);
    const Strength& level = LEVELS[power];
    levelIdlePos = level.idlePosition;
    for (auto name : {"TeslaCrystal", "TeslaCrystalAdditive"}) descendant<Sprite>(name)->setFrame(power);
    auto particles = descendant<Particles>("TeslaCrystalParticle");
    particles->amount = level.particleAmount;
    particles->setScale(Vec2::ONE * level.particleScale);
    descendant<TeslaPolarFx>("CrystalPolarEffect")->setScale(Vec2::ONE * level.polarSize);
}

void Kolv4_Ring::start() {
    // A crystal that is up or already counting down is left alone, so repeated calls don't prolong
    // the delay.
    if (targetPos == 0 && untilStart <= 0) untilStart = START_DELAY_SECONDS;
}
void Kolv4_Ring::stop() {
    if (Kolv::weaponsStarted(teamId, 1)) return;
    // Clearing untilStart also cancels a rise that is still waiting.
    untilStart = targetPos = 0;
    speed = SINKING_RATE;
}

void Kolv4_Ring::frame(double dt) {
    if (untilStart > 0 && (untilStart -= dt) <= 0) {
        targetPos = 1, speed = RISING_RATE;
        for (auto name : {"GoUpSparks", "GoUpStatic"}) descendant<Particles>(name)->restart();
    }
    time = wrap(time + dt, 0.0, TAU);
    auto crystal = child<Node2D>("CrystalCenter");
    // At power 4 the crystal rests at 375 + 28 = 403 and bobs between 315 and 325 when up.
    // Multiplying by targetPos keeps it still at rest.
    double goal = lerp(restHeight(), TARGET_POS, targetPos) + BOBBING_HEIGHT * std::sin(time) * targetPos;
    crystal->setPosition({0, lerp(double(crystal->position().y), goal, atRate(speed, dt))});
}
