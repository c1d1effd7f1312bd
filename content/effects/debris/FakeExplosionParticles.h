// A burst of small squares that it draws itself. An ExplodeObject beside it sets it off.
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Drawn.h"

class FakeExplosionParticles : public Drawn {
    NODE(FakeExplosionParticles, Drawn)
public:
    int min_particles_number = 200, max_particles_number = 400;
    double min_particles_gravity = 200, max_particles_gravity = 600;   // a steady drift
    double min_particles_velocity = 200, max_particles_velocity = 600; // at first
    int min_particles_size = 1, max_particles_size = 4;
    bool get_random_position = false; // anywhere in the window, or as far as the next two say
    double max_particles_position_x = 0, max_particles_position_y = 0; // 0: its edge
    bool start_timer = false;                                          // again and again
    double timer_wait_time = 1;                                        // seconds
    bool particles_explode = false;                                    // they fly while this is set
    std::string group_name = "fake_explosion_particles";

    size_t count() const { return particles.size(); }
    void onEnter() override;
    void frame(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    struct Particle {
        Vec2 position, velocity, velocity_increment, gravity;
        double size, alpha, time = 0; // alpha: fades so fast
        Colour color;
    };
    void burst();
    std::vector<Particle> particles;
    Random dice;
    double sinceBurst = 0;
};
