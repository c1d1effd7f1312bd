// A sword on its Kolv, and dummy monsters in front of it.
//   Duel duel;                              // the blade stands in the middle and points up
//   duel.hold({1, 0});                      // to the right from now on; hold({}, 1) stabs
//   Monster* one = duel.straw({0, -130}, 10);
#pragma once
#include "content/shared/PathProbe.h"
#include "content/weapons/sword/SwordWeapon.h"
#include "tests/kolv/Crew.h"
#include "tests/kolv/Prey.h"
#include "tests/kolv/Straw.h"

struct Duel : Base {
    SwordWeapon* sword;
    explicit Duel(int weapons = 1) : Base(0, "kolv2") {
        set(".kolv.mainweapons", weapons);
        sword = blade(0);
        for (auto each : kolv()->getWeapons()) each->start();
        steps(2);
    }
    static SwordWeapon* blade(size_t index = 0) { return as<SwordWeapon>(kolv()->getWeapons().at(index)); }
    void hold(Vec2 move, double fire = 0, double special = 0, Vec2 pointer = {}) {
        for (auto each : kolv()->getWeapons()) each->inputs(move, fire, special, pointer);
    }
    // Steps until `happens` returns true, and returns the seconds that it took.
    double until(auto happens, double patience = 8) {
        int count = 0;
        while (!happens() && count * STEP < patience) steps(1), ++count;
        return count * STEP;
    }
    Monster* straw(Vec2 place, double health, double radius = 10) { return putStraw(place, health, radius); }
};
