// The picture of the mortar, which recoils, smokes and throws out empty shells. The turret itself fires the
// grenades.
#pragma once
#include "engine/scene/Node2D.h"
#include "engine/scene/Tween.h"

class Sprite;

class MortarBarrel : public Node2D {
    NODE(MortarBarrel, Node2D)
public:
    std::string teamId;
    void setBarrelSize(int64_t index);
    Vec2 getSpawnPoint() const; // position in the world
    void shoot(bool isMultiShot);
    void reloadComplete();
    void ejectShell(bool isRight);

    void onBuilt() override;

private:
    struct Side {
        Sprite* hatch = nullptr;
        Weak<Tween> moving;
    };
    Side& side(bool right) { return right ? rightSide : leftSide; }
    bool ejectsRight() const { return globalRotation() < 0; } // a barrel that leans left ejects to the right
    void swing(bool right, double from, double to, double seconds, Easing easing, Way way, double wait = 0);
    void closeHatches();

    Sprite *top = nullptr, *lower = nullptr;
    Node2D *base = nullptr, *muzzle = nullptr;
    Side leftSide, rightSide;
    Weak<Tween> sliding;
    int size = 0;
};
