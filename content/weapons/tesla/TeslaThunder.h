// One strike of a tesla. It hits all monsters in its circle once. If its strength is above 0, it stays as an
// orb, which fades: faster when it does damage, and when the next wave is far off. Other shots may strengthen
// it. Each peer has its own copy; the weapon handles the hits.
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
    Signal<Hittable*, std::string, double, double> hitMonster; // monster, source, damage, stun

    // ---- set before the node enters the tree ----
    std::string teamId;
    int64_t number = 0; // the same on all peers
    Weak<Tesla> weapon; // once the weapon is gone, this strike or orb ends too
    bool perfect = false;

    // With damage 0 it is an orb whose strike is already over, as for a client that joins.
    void start(double initialDamage, double radius, double strength);
    void strengthen(double amount, Vec2 strengtheningPosition);
    void die();

    double baseRadius = 0, radius = 1, strength = 0;
    bool persistent = false;
    std::vector<Hittable*> getMonstersToDamage() const; // those in the orb that can be hurt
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
