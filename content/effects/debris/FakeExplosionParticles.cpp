/*
 * Shows squares that are rolled in advance and held back until `particlesExplode` is set.
 * onEnter() joins the group in which an ExplodeObject looks for this node and lets burst() fill
 * the list. From the explosion on, frame() moves, fades and removes the squares, and draw() paints
 * those that are left. With an empty list the node frees itself, unless `startTimer` is there to
 * refill it.
 */
#include "content/effects/debris/FakeExplosionParticles.h"
#include "engine/core/ClassInfo.h"
#include "engine/render/Canvas.h"
#include "engine/render/View.h"
#include "systems/style/Style.h"

REGISTER(FakeExplosionParticles, c) {
    using F = FakeExplosionParticles;
    c.field("min_particles_number", &F::minParticlesNumber)
        .field("max_particles_number", &F::maxParticlesNumber);
    c.field("min_particles_gravity", &F::minParticlesGravity)
        .field("max_particles_gravity", &F::maxParticlesGravity);
    c.field("min_particles_velocity", &F::minParticlesVelocity);
    c.field("max_particles_velocity", &F::maxParticlesVelocity);
    c.field("min_particles_size", &F::minParticlesSize).field("max_particles_size", &F::maxParticlesSize);
    c.field("max_particles_position_x", &F::maxParticlesPositionX);
    c.field("max_particles_position_y", &F::maxParticlesPositionY);
    c.field("get_random_position", &F::getRandomPosition).field("start_timer", &F::startTimer);
    c.field("timer_wait_time", &F::timerWaitTime).field("particles_explode", &F::particlesExplode);
    c.field("group_name", &F::groupName);
}

namespace {
constexpr struct {
    Vec2i cell; // the colour's cell in the palette
    int weight;
} COLOURS[] = {{{23, 4}, 4}, {{24, 5}, 2}, {{28, 9}, 8}, {{20, 7}, 8}, {{5, 2}, 10}};
// Must equal the sum of the weights above: 4 + 2 + 8 + 8 + 10. Change both together.
constexpr int SUM_OF_WEIGHTS = 32;

Colour pickColour(Random& dice) {
    // Walks along the weights until x is used up. For x = 5 the first colour leaves 1 and the
    // second makes it -1, so the second is picked.
    double x = dice.real() * SUM_OF_WEIGHTS;
    for (auto& [cell, weight] : COLOURS)
        if ((x -= weight) < 0) return Style->getColor(cell);
    return Style->getColor(COLOURS[0].cell);
}
} // namespace

void FakeExplosionParticles::onEnter() {
    join(groupName);
    // The seed has to be set before burst(), which draws from these dice.
    dice.setSeed(id());
    burst();
}

void FakeExplosionParticles::burst() {
    particles.clear();
    Vec2 origin;
    if (getRandomPosition) {
        setPosition({});
        Vec2 window = View::of(this).logicalSize();
        double right = maxParticlesPositionX > 0 ? maxParticlesPositionX : window.x;
        double down = maxParticlesPositionY > 0 ? maxParticlesPositionY : window.y;
        // Drawn in a statement of its own because C++ leaves the order of evaluation of a call's
        // arguments open; with both draws in one call, x and y could swap their numbers between
        // compilers.
        double x = dice.real(0, right);
        origin = Vec2(x, dice.real(0, down));
    }
    // A random velocity or gravity: sideways at most `high`; up (`down` = -1) or down (1) from 2 * `low` to
    // 2 * `high`.
    auto spread = [this](double low, double high, double down) {
        // With 200 and 600, `left` = 300 and `right` = 500 give an x from -300 to 500, while y
        // lies between two rolls from 400 to 1200.
        double left = dice.real(low, high), right = dice.real(low, high);
        double least = dice.real(2 * low, 2 * high), most = dice.real(2 * low, 2 * high);
        double x = dice.real(-left, right);
        return Vec2(x, down * dice.real(least, most));
    };
    for (int left = dice.whole(minParticlesNumber, maxParticlesNumber); left > 0; --left) {
        Particle one{.position = origin};
        one.alpha = dice.real(2, 10);
        one.color = pickColour(dice);
        one.gravity = spread(minParticlesGravity, maxParticlesGravity, 1);
        one.velocity = spread(minParticlesVelocity, maxParticlesVelocity, -1);
        one.size = dice.whole(0, maxParticlesSize - 1) + minParticlesSize;
        // The factors apply once a frame: 60 frames at 1.009 make that part of the speed about 1.7
        // times as large.
        double x = dice.real(0.991, 1.009);
        one.velocityIncrement = {x, dice.real(0.991, 1.009)};
        particles.push_back(one);
    }
}

void FakeExplosionParticles::frame(double dt) {
    // This clock also runs before the explosion, when a new burst just replaces squares not yet
    // shown. Later, burst() drops squares that are still visible.
    if (startTimer && (sinceBurst += dt) >= timerWaitTime) {
        sinceBurst = 0;
        burst();
    }
    if (!particlesExplode) return;
    for (Particle& one : particles) {
        one.velocity = one.velocity * one.velocityIncrement;
        one.position += (one.velocity + one.gravity) * dt;
        one.time += dt;
        // The limit is rolled anew each frame, so squares start to fade at slightly different
        // ages, none before 0.05 seconds. An opaque square then lasts another 0.5 seconds at a
        // loss of 2 a second, and 0.1 at 10.
        if (one.time > dice.real(0.05, 0.1)) one.color.a = float(std::max(0.0, one.color.a - one.alpha * dt));
    }
    std::erase_if(particles, [](auto& one) { return one.color.a <= 0; });
    if (particles.empty() && !startTimer) free();
}

void FakeExplosionParticles::draw(Canvas& canvas) const {
    if (!particlesExplode) return;
    for (auto& one : particles) canvas.rect({one.position.x, one.position.y, one.size, one.size}, one.color);
}
