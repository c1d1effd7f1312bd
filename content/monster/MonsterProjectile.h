// A shot that a monster fires at a Kolv. It asks the Kolv to take its damage; what the Kolv throws back flies
// on against monsters.
#pragma once
#include "content/kolv/Foes.h"
#include "engine/physics/Area.h"

class AnimatedSprite;

// What a shield can catch on its way to a Kolv. It is told so by `kolvAbsorbsDamage`.
struct Missile {
    virtual ~Missile() = default;
    int damage = 0;
    bool flying = false;
};

class MonsterProjectile : public Area, public Attacker, public Missile {
    NODE(MonsterProjectile, Area)
public:
    // ---- told before it enters the tree ----
    std::string teamId; // whose Kolv it is meant for; and its `damage`
    double speed = 0;
    Weak<Node2D> spawnOnFree; // left behind where it hits; it is ours until then

    bool reflectable = true;       // by weapons
    double rotation_offset = 1.75; // from its flight to its picture
    void setToDamageMonsters();
    virtual void deactivate(); // it bursts

    void kolvAcceptsDamage() override;
    void kolvReflectsDamage(double returnedDamage = 0, double returnedSpeed = 1, double damageModifier = 1,
                            double duration = 0) override;
    void onBuilt() override;
    void onReady() override;
    void onLeave() override;

protected:
    bool askKolv(); // false: it is no longer the Kolv's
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
