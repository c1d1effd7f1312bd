// A field of lightning that runs round its middle: an orb's, what lies behind it, the glow of a crystal.
#pragma once
#include "engine/render/Sprite.h"

class TeslaPolarFx : public Sprite {
    NODE(TeslaPolarFx, Sprite)
public:
    double lingers = 0.3; // seconds, once it has ended
    void setPower(double power);
    void setSize(double size); // its scale; larger ones have more and finer rays
    void end();
    void onBuilt() override;
    void frame(double dt) override;

private:
    double applied = 0, power = 0, lived = 0; // not in a pause
};

// Lets what is above it run out, then frees it.
class TeslaOrbParticleEnd : public Node {
    NODE(TeslaOrbParticleEnd, Node)
public:
    void end();
};
