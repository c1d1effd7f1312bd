// One strike of a tesla. It hits everybody in its circle once. Given strength it stays as an orb, which wears
// off, sooner when it hurts somebody and when the next wave is far; shots may feed it. Each peer has its own
// copy, and what they hit goes through the weapon.
#pragma once
#include "engine/math/Noise.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Tween.h"

class Area;
class ArcGroupFollow;
class Particles;
class Shape;
class Tesla;
class TeslaArc;
class TeslaPolarFx;
struct Hittable;

class TeslaThunder : public Node2D {
    NODE(TeslaThunder, Node2D)
public:
    Signal<Hittable*, std::string, double, double> hit_monster; // source, damage, stun

    // ---- told before it enters the tree ----
    std::string teamId;
    int64_t number = 0; // the same on all peers
    Weak<Tesla> weapon; // it ends with it
    bool perfect = false;

    // Damage 0: an orb that a client gets when it joins. Its strike is long over.
    void start(double initialDamage, double radius, double strength);
    void strengthen(double amount, Vec2 strengtheningPosition);
    void die();

    double baseRadius = 0, radius = 1, strength = 0;
    bool persistent = false;
    std::vector<Hittable*> getMonstersToDamage() const; // those in an orb
    // The monsters share the orb's damage.
    void damageMonsters(const std::vector<Hittable*>& monsters, double dt, double stunStrength);

    void onBuilt() override;
    void onEnter() override;
    void onLeave() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    double value(std::string_view key) const;
    std::vector<Hittable*> within() const;
    void becomeOrb();
    void setRadius(double radius);
    void dealInitialDamage();
    void showHit(Hittable* monster);
    void wearOff(double dt);
    void lead(Node2D* ring, double dt, double share, double reach);

    double initialDamage = 0, orbDamage = 0, accumulatedDamageToReduceStrength = 0;
    double energyFieldPower = 1, tickPower = 0, untilArc = 0, untilTick = 0, lived = 0;
    int steps = 0;
    Noise noise{.frequency = 0.7};
    Weak<Tween> strengthening;
    Area* area = nullptr;
    Shape* circle = nullptr;
    Node2D *vfx = nullptr, *inner = nullptr, *outer = nullptr;
    TeslaArc *arcs = nullptr, *rays = nullptr;
    Weak<TeslaPolarFx> field, background;
    Weak<Particles> particles;
};
