// An explosion that damages every monster near it during its hot frames.
//   auto blast = makeScene<Explosion>("content/shared/explosions/Explosion");
//   blast->damage = 50, blast->damageSource = "bomb", blast->setRadius(40);
#pragma once
#include "content/kolv/Foes.h"
#include "engine/scene/Node2D.h"

class AnimatedSprite;
class Area;

class Explosion : public Node2D {
    NODE(Explosion, Node2D)
public:
    double damage = 50;
    double stun = -1;                 // -1: a tenth of the damage
    std::string damageSource, teamId; // the team whose foes it damages
    void setRadius(double radius);

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

protected:
    virtual void reach(Hittable& monster) { monster.hit(damageSource, damage, stun); }

private:
    void burn(int frame);
    AnimatedSprite* sprite = nullptr;
    Area* heat = nullptr;
    int partsLeft = 2; // parts that still run: picture and sound
};
