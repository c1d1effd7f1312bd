// A shot that a monster fires at a Kolv. It asks the Kolv to take its damage. A shot that the Kolv reflects
// flies on and can hit monsters.
#pragma once
#include "content/kolv/Foes.h"
#include "engine/physics/Area.h"

class AnimatedSprite;

// A shot that shields can catch on its way to a Kolv. They then call its `kolvAbsorbsDamage` (see Foes.h).
struct Missile {
    virtual ~Missile() = default;
    int damage = 0;
    bool flying = false;
};

class MonsterProjectile : public Area, public Attacker, public Missile {
    NODE(MonsterProjectile, Area)
public:
    // ---- set before the node enters the tree ----
    std::string teamId; // the team whose Kolv is the target; set `damage`, too
    double speed = 0;
    Weak<Node2D> spawnOnFree; // appears where the shot hits; the shot owns it until then

    bool reflectable = true; // the sword can reflect it, once the team has bought that
    // Added to the direction of flight to rotate the picture. DirectProjectile counts it in half turns,
    // PathProjectile in radians.
    double rotationOffset = 1.75;
    void setToDamageMonsters();
    virtual void deactivate(); // makes the shot burst

    void kolvAcceptsDamage() override;
    void kolvReflectsDamage(double returnedDamage = 0, double returnedSpeed = 1, double damageModifier = 1,
                            double duration = 0) override;
    void onBuilt() override;
    void onReady() override;
    void onLeave() override;

protected:
    // Asks the Kolv to take the damage. False if the Kolv has gone, or has already reflected this shot.
    bool askKolv();
    virtual void turnBack() = 0;
    virtual void hurt(Hittable& monster);
    virtual std::string animationNamed(const std::string& name) const { return name; }
    virtual void animationEnded();
    void play(std::string_view sound) const;
    AnimatedSprite* sprite = nullptr;

private:
    void touch(Area* area);
    void placeSpawn();
};
