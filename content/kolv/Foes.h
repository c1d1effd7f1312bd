// What a Kolv and its weapons know of those who attack it.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The drawing order of a monster or shot that is to be seen in front of the hull, but behind the shield.
constexpr int IN_FRONT = 6;

// Whoever asks a Kolv to take damage: a monster, a shot. The answer comes while it still asks.
struct Attacker {
    virtual ~Attacker() = default;
    std::string damageSource; // under which its damage is booked
    virtual void kolvAcceptsDamage() {}
    virtual void kolvAbsorbsDamage() {}
    virtual void kolvReflectsDamage(double /*returnedDamage*/ = 0, double /*returnedSpeed*/ = 1,
                                    double /*damageModifier*/ = 1, double /*duration*/ = 0) {}
};

// Whatever a team's weapons can hit; its area is in the group "monster" while it lives.
struct Hittable {
    virtual ~Hittable() = default;
    virtual int64_t monsterId() const = 0; // the same on all peers
    virtual bool canBeHit() const = 0;
    virtual Vec2 getCenter() const = 0;
    virtual void hit(const std::string& source, double damage, double stun, bool immediateStun = false) = 0;
};

// What stands between a Kolv and its attackers: a part of it named "Shield".
struct Guard {
    virtual ~Guard() = default;
    virtual double absorbDamage(double amount, Vec2 position) = 0; // what gets through
    // It strikes back at one that has come too near; unless `pause` times its usual rest is not over.
    virtual void zapMonsters(const std::vector<Hittable*>& monsters, double pause = 1,
                             bool force = false) = 0;
};

// Leads the waves against a team.
struct WaveDirector {
    virtual ~WaveDirector() = default;
    static WaveDirector* of(std::string_view teamId);    // none where no waves come
    virtual Hittable* getMonster(int64_t uid) const = 0; // none if it doesn't know it (any more)
    virtual void kolvLostHealth(double damage) = 0;      // or would have, if it was only parried
};
