// The picture and sound of the laser's beam. It begins inside the cannon and points up. The weapon has five
// variants, whose beams have their own scenes in laser_variations/.
#pragma once
#include "engine/scene/Node2D.h"

class AnimatedSprite;
class Particles;
class Sound;

class Laser : public Node2D {
    NODE(Laser, Node2D)
public:
    Vec2 endpoint() const { return end; }
    void setEndpoint(Vec2 endpoint); // sets the length of the beam
    void start();
    void stop();
    void startHitEffect(bool bumps); // shows sparks where the beam hits; `bumps`: with the sound of a bump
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
