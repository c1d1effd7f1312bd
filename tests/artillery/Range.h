// A turret with land around it, and prey to shoot at.
//   Range range;
//   range.raise();                       // the turret rises, until it is ready
//   range.hold(9);                       // holds the trigger for 9 steps
#pragma once
#include "content/weapons/artillery/Artillery.h"
#include "content/weapons/artillery/Bullet.h"
#include "content/weapons/artillery/Grenade.h"
#include "tests/kolv/Crew.h"
#include "tests/kolv/Prey.h"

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
