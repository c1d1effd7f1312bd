// A turret with land around it, and prey to shoot at.
//   Range range;
//   range.raise();                       // up, and ready
//   range.hold(9);                       // the trigger for so many steps
#pragma once
#include "content/weapons/artillery/Artillery.h"
#include "content/weapons/artillery/Bullet.h"
#include "content/weapons/artillery/Grenade.h"
#include "engine/physics/Shape.h"
#include "tests/kolv/Crew.h"

// Monster and director in one.
class Prey : public Area, public Hittable, public WaveDirector {
    NODE(Prey, Area)
public:
    double hurt = 0, stunned = 0;
    int hits = 0;
    int64_t monsterId() const override { return 5; }
    bool canBeHit() const override { return true; }
    Vec2 getCenter() const override { return globalPosition(); }
    void hit(const std::string&, double damage, double stun, bool) override { hurt += damage, stunned = stun, ++hits; }
    Hittable* getMonster(int64_t uid) const override { return uid == 5 ? const_cast<Prey*>(this) : nullptr; }
    void kolvLostHealth(double) override {}
};

inline Prey* put(Vec2 place, double radius = 10) {
    auto prey = make<Prey>();
    auto shape = make<Shape>();
    shape->setCircle(radius);
    prey->add(shape);
    prey->setLayers(layerBit(8));
    prey->join("monster");
    prey->setPosition(place);
    return tree().root()->add(prey);
}

template <class Shot> std::vector<Shot*> shots() {
    std::vector<Shot*> found;
    for (auto& each : tree().root()->children())
        if (auto shot = as<Shot>(each.get())) found.push_back(shot);
    return found;
}

struct Range : Base {
    Artillery* turret;
    explicit Range() : Base(0, "kolv3") {
        set(".kolv.mainweapons", 1);
        turret = as<Artillery>(kolv()->getWeapons().at(0));
        tree().root()->add(makeScene("content/worlds/Ground"));
        steps(2);
    }
    void raise() {
        turret->start();
        seconds(1);
    }
    void input(double fire, double special = 0, Vec2 move = {}) { turret->inputs(move, fire, special, {}); }
    void hold(int count) {
        while (count-- > 0) input(1), steps(1);
        input(0);
    }
    void aim(double angle) { turret->joint->setRotation(angle), turret->currentSpeed = 0; }
};
