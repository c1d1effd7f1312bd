// A burst of small squares. An ExplodeObject beside this node sets it off.
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Drawn.h"

class FakeExplosionParticles : public Drawn {
    NODE(FakeExplosionParticles, Drawn)
public:
    int minParticlesNumber = 200, maxParticlesNumber = 400;
    // The steady part of the squares' speed: mostly down, in pixels a second.
    double minParticlesGravity = 200, maxParticlesGravity = 600;
    // The part that comes from the burst: mostly up, and it changes a little.
    double minParticlesVelocity = 200, maxParticlesVelocity = 600;
    int minParticlesSize = 1, maxParticlesSize = 4;
    // True: a burst starts at a random place, up to `maxParticlesPositionX` and `Y` from the upper left
    // corner of the view.
    bool getRandomPosition = false;
    double maxParticlesPositionX = 0, maxParticlesPositionY = 0; // pixels; 0: the size of the view
    bool startTimer = false;                                     // true: the burst repeats
    double timerWaitTime = 1;                                    // seconds between two bursts
    bool particlesExplode = false;                               // set by the explosion: starts the burst
    std::string groupName = "fake_explosion_particles";

    size_t count() const { return particles.size(); }
    void onEnter() override;
    void frame(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    struct Particle {
        Vec2 position, velocity, velocityIncrement, gravity;
        double size, alpha, time = 0; // alpha: the opacity lost each second
        Colour color;
    };
    void burst();
    std::vector<Particle> particles;
    Random dice;
    double sinceBurst = 0;
};
