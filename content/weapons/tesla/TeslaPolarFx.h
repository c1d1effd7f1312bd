// A field of lightning that runs around its middle, for orbs, for their background, and for the glow of a
// crystal.
#pragma once
#include "engine/render/Sprite.h"

class TeslaPolarFx : public Sprite {
    NODE(TeslaPolarFx, Sprite)
public:
    double lingers = 0.3; // seconds from the call of `end` until it is removed
    void setPower(double power);
    void setSize(double size); // sets its scale; larger ones have more and finer rays
    void end();
    void onBuilt() override;
    void frame(double dt) override;

private:
    double applied = 0, power = 0;
    double lived = 0; // seconds since its creation, without pauses
};

// Stops its parent, which emits particles, and frees it once the last of them have faded.
class TeslaOrbParticleEnd : public Node {
    NODE(TeslaOrbParticleEnd, Node)
public:
    void end();
};
