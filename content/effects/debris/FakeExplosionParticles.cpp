#include "content/effects/debris/FakeExplosionParticles.h"
#include "engine/core/ClassInfo.h"
#include "engine/render/Canvas.h"
#include "engine/render/View.h"
#include "systems/style/Style.h"

REGISTER(FakeExplosionParticles, c) {
    using F = FakeExplosionParticles;
    c.field("min_particles_number", &F::min_particles_number)
        .field("max_particles_number", &F::max_particles_number);
    c.field("min_particles_gravity", &F::min_particles_gravity)
        .field("max_particles_gravity", &F::max_particles_gravity);
    c.field("min_particles_velocity", &F::min_particles_velocity);
    c.field("max_particles_velocity", &F::max_particles_velocity);
    c.field("min_particles_size", &F::min_particles_size).field("max_particles_size", &F::max_particles_size);
    c.field("max_particles_position_x", &F::max_particles_position_x);
    c.field("max_particles_position_y", &F::max_particles_position_y);
    c.field("get_random_position", &F::get_random_position).field("start_timer", &F::start_timer);
    c.field("timer_wait_time", &F::timer_wait_time).field("particles_explode", &F::particles_explode);
    c.field("group_name", &F::group_name);
}

namespace {
constexpr struct {
    Vec2i cell; // the colour's cell in the palette
    int weight;
} COLOURS[] = {{{23, 4}, 4}, {{24, 5}, 2}, {{28, 9}, 8}, {{20, 7}, 8}, {{5, 2}, 10}};
constexpr int SUM_OF_WEIGHTS = 32;

Colour pickColour(Random& dice) {
    double x = dice.real() * SUM_OF_WEIGHTS;
    for (auto& [cell, weight] : COLOURS)
        if ((x -= weight) < 0) return Style->getColor(cell);
    return Style->getColor(COLOURS[0].cell);
}
} // namespace

void FakeExplosionParticles::onEnter() {
    join(group_name);
    dice.setSeed(id());
    burst();
}

void FakeExplosionParticles::burst() {
    particles.clear();
    Vec2 origin;
    if (get_random_position) {
        setPosition({});
        Vec2 window = View::of(this).logicalSize();
        double right = max_particles_position_x > 0 ? max_particles_position_x : window.x;
        double down = max_particles_position_y > 0 ? max_particles_position_y : window.y;
        double x = dice.real(0, right);
        origin = Vec2(x, dice.real(0, down));
    }
    // A random direction: sideways up to the given values, and up or down up to twice as much.
    auto spread = [this](double low, double high, double down) {
        double left = dice.real(low, high), right = dice.real(low, high);
        double least = dice.real(2 * low, 2 * high), most = dice.real(2 * low, 2 * high);
        double x = dice.real(-left, right);
        return Vec2(x, down * dice.real(least, most));
    };
    for (int left = dice.whole(min_particles_number, max_particles_number); left > 0; --left) {
        Particle one{.position = origin};
        one.alpha = dice.real(2, 10);
        one.color = pickColour(dice);
        one.gravity = spread(min_particles_gravity, max_particles_gravity, 1);
        one.velocity = spread(min_particles_velocity, max_particles_velocity, -1);
        one.size = dice.whole(0, max_particles_size - 1) + min_particles_size;
        double x = dice.real(0.991, 1.009);
        one.velocity_increment = {x, dice.real(0.991, 1.009)};
        particles.push_back(one);
    }
}

void FakeExplosionParticles::frame(double dt) {
    if (start_timer && (sinceBurst += dt) >= timer_wait_time) {
        sinceBurst = 0;
        burst();
    }
    if (!particles_explode) return;
    for (Particle& one : particles) {
        one.velocity = one.velocity * one.velocity_increment;
        one.position += (one.velocity + one.gravity) * dt;
        one.time += dt;
        if (one.time > dice.real(0.05, 0.1)) one.color.a = float(std::max(0.0, one.color.a - one.alpha * dt));
    }
    std::erase_if(particles, [](auto& one) { return one.color.a <= 0; });
    if (particles.empty() && !start_timer) free();
}

void FakeExplosionParticles::draw(Canvas& canvas) const {
    if (!particles_explode) return;
    for (auto& one : particles) canvas.rect({one.position.x, one.position.y, one.size, one.size}, one.color);
}
