// A mast behind the hull that destroys monsters' shots with lightning. After a few strokes it has to
// recharge. A destroyed shot may burst into splinters that hurt monsters, or leave a trap for further shots.
#pragma once
#include "content/kolv/Mounted.h"
#include "engine/math/Vec2.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class MonsterProjectile;
class Sprite;

class Spire : public Node2D, public Owned, public Mounted, public Saveable {
    NODE(Spire, Node2D)
public:
    bool active = false;
    int remainingCapacity = 0; // strokes left
    double rechargeTime = 0;   // seconds until all strokes are there again
    double charge = 0;         // charge for the next stroke, 0 to 1
    Weak<MonsterProjectile> targettedProjectile;

    void mountedOn(Kolv& kolv) override;
    // only for peers that join: in a continued run the spire starts anew
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void showCoils(int capacity);
    void switchOver();
    bool isLoaded(double dt);
    void aim(double dt);
    MonsterProjectile* getClosestProjectile() const;
    void shootArc(int remaining, int64_t splitSeed); // called on every peer
    void strike(MonsterProjectile& shot, int64_t splitSeed);
    void split(Vec2 place, int damage, int64_t splitSeed) const;
    void leaveTrap(Vec2 place, int damage) const;
    void discharge();
    void showState(double dt);

    double filling = 0; // shown level of the gauge, 0 to 1
    double glow = 0;    // seconds so far, for the pulsing light
    AnimatedSprite* head = nullptr;
    Sprite* gauge = nullptr;
};
