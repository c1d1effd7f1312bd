// A simple target for a Kolv and its weapons, in place of a real monster or shot.
//   auto prey = put({0, -100});
//   ... CHECK(prey->hurt == 30);
#pragma once
#include "content/kolv/Foes.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "systems/Const.h"

// Stands in for a monster, for a shot, and for the node that leads the waves.
class Prey : public Area, public Hittable, public WaveDirector, public Attacker {
    NODE(Prey, Area)
public:
    double hurt = 0, stunned = 0;
    int hits = 0, absorbed = 0;
    double flungBack = 0; // factor for the speed of a shot that is thrown back

    int64_t monsterId() const override { return 5; }
    bool canBeHit() const override { return true; }
    Vec2 getCenter() const override { return globalPosition(); }
    void hit(const std::string&, double damage, double stun, bool) override {
        hurt += damage, stunned = stun, ++hits;
    }
    Hittable* getMonster(int64_t uid) const override { return uid == 5 ? const_cast<Prey*>(this) : nullptr; }
    void kolvLostHealth(double) override {}
    void kolvAbsorbsDamage() override { ++absorbed; }
    void kolvReflectsDamage(double, double returnedSpeed, double, double) override {
        flungBack = returnedSpeed;
    }
};

inline Prey* put(Vec2 place, double radius = 10, std::string_view group = "monster",
                 int layer = Const::LAYER_WEAPONS) {
    auto prey = make<Prey>();
    auto shape = make<Shape>();
    shape->setCircle(radius);
    prey->add(shape);
    prey->setLayers(layerBit(layer));
    prey->join(group);
    prey->setPosition(place);
    return tree().root()->add(prey);
}
