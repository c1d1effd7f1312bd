// What one sees and hears of the laser's beam. It begins inside the cannon and points up; each stage of the weapon
// has a scene of its own in laser_variations/.
#pragma once
#include "engine/scene/Node2D.h"

class AnimatedSprite;
class Particles;
class Sound;

class Laser : public Node2D {
    NODE(Laser, Node2D)
public:
    Vec2 endpoint() const { return end; }
    void setEndpoint(Vec2 endpoint); // the beam's sprites reach so far
    void start();
    void stop();
    void startHitEffect(bool bumps); // at the endpoint, wherever that goes
    void stopHitEffect();

    void onBuilt() override;
    void frame(double dt) override;

private:
    void showSprites(bool shown);
    Sound* sound(std::string_view name) const;

    AnimatedSprite* hitEffect = nullptr;
    Particles* hitParticles = nullptr;
    Vec2 end;
};
