// A burst of small squares that it draws itself. An ExplodeObject beside it sets it off.
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Drawn.h"

class FakeExplosionParticles : public Drawn {
    NODE(FakeExplosionParticles, Drawn)
public:
    int min_particles_number = 200, max_particles_number = 400;
    double min_particles_gravity = 200, max_particles_gravity = 600;   // steady acceleration
    double min_particles_velocity = 200, max_particles_velocity = 600; // initial speed
    int min_particles_size = 1, max_particles_size = 4;
    // True: bursts start at a random place, up to `max_particles_position_x` and `_y` from the corner.
    bool get_random_position = false;
    double max_particles_position_x = 0, max_particles_position_y = 0; // pixels; 0: the size of the window
    bool start_timer = false;                                          // repeats the burst
    double timer_wait_time = 1;                                        // seconds
    bool particles_explode = false; // set by the explosion: starts the burst
    std::string group_name = "fake_explosion_particles";

    size_t count() const { return particles.size(); }
    void onEnter() override;
    void frame(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    struct Particle {
        Vec2 position, velocity, velocity_increment, gravity;
        double size, alpha, time = 0; // alpha: how much fades each second
        Colour color;
    };
    void burst();
    std::vector<Particle> particles;
    Random dice;
    double sinceBurst = 0;
};
