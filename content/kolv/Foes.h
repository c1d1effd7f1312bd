// What a Kolv and its weapons know of those who attack it.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>
#include <string>

// Whoever asks a Kolv to take damage: a monster, a shot. The answer comes while it still asks.
struct Attacker {
    virtual ~Attacker() = default;
    std::string damageSource; // under which its damage is booked
    virtual void kolvAcceptsDamage() {}
    virtual void kolvAbsorbsDamage() {}
    virtual void kolvReflectsDamage(double /*returnedDamage*/ = 0, double /*returnedSpeed*/ = 1,
                                    double /*damageModifier*/ = 1, double /*duration*/ = 0) {}
};

// In `monstersByTeamId` of `Level`: leads the waves against a team.
struct WaveDirector {
    virtual ~WaveDirector() = default;
    virtual void kolvLostHealth(double damage) = 0; // or would have, if it was only parried
};
