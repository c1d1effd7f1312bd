/*
 * Turns and stretches a sprite from its own position to a target that chases the aimed point, and
 * scrolls its texture along the way.
 */
#include "content/monster/tormentor/TormentorBeam.h"
#include "engine/render/Particles.h"

REGISTER(TormentorBeam, c) {}

void TormentorBeam::setBurning(bool on) {
    setVisible(on);
    for (auto& end : children())
        if (auto sparks = as<Particles>(end.get())) sparks->setEmitting(on);
}
void TormentorBeam::aim(Vec2 at, double dt) {
    constexpr double FOLLOWING_PER_SECOND = 24;
    // A zero target means not aimed yet, so the first call jumps there. Later calls, at 60 frames
    // per second, cover 24/60 = 0.4 of the remaining way.
    target = target == Vec2() ? at : target.lerp(at, std::min(1.0, FOLLOWING_PER_SECOND * dt));
    Vec2 way = target - globalPosition();
    setRotation(way.angle());
    regionSize.x = float(way.length());
    for (auto end : {"End", "BeamEndParticle"}) child<Node2D>(end)->setPosition({way.length(), 0});
}
void TormentorBeam::frame(double dt) {
    constexpr double FLOW_SPEED = 200;
    scroll.x -= float(FLOW_SPEED * dt);
}
