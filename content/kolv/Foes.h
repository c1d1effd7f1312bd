// The interfaces through which a Kolv, its weapons, monsters and shots deal with each other.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class Collider;

// The drawing order of monsters and gadgets that appear in front of the hull, but behind the shield.
constexpr int IN_FRONT = 6;

// A monster or a shot that asks a Kolv to take damage. The Kolv answers at once by calling one of these
// functions. Only beams that do no damage get no answer.
struct Attacker {
    virtual ~Attacker() = default;
    std::string damageSource; // the statistics list its damage under this name
    virtual void kolvAcceptsDamage() {}
    virtual void kolvAbsorbsDamage() {}
    virtual void kolvReflectsDamage(double /*returnedDamage*/ = 0, double /*returnedSpeed*/ = 1,
                                    double /*damageModifier*/ = 1, double /*duration*/ = 0) {}
};

// Something that a team's weapons can hit. Its area is in the group "monster" while it lives.
struct Hittable {
    virtual ~Hittable() = default;
    virtual int64_t monsterId() const = 0; // the same on all peers
    virtual bool canBeHit() const = 0;
    virtual bool attacks(std::string_view /*teamId*/) const { return true; }
    virtual Vec2 getCenter() const = 0;
    virtual double deadlyDamage() const { return 1e9; } // of a hit that kills it under the rules of this run
    virtual void hit(const std::string& source, double damage, double stun, bool immediateStun = false) = 0;
};

// The monster to which the area belongs, if the team fights it and can hit it now. All weapons and gadgets find
// their targets with this function, as in versus each team fights only the monsters that attack its own Kolv.
// With "" as the team, it finds those of all teams.
Hittable* foeOf(std::string_view teamId, Collider* area);

// Protection of a Kolv: its child named "Shield".
struct Guard {
    virtual ~Guard() = default;
    virtual double absorbDamage(double amount, Vec2 position) = 0; // returns the damage that gets through
    // Shows flashes that strike monsters near the hull. Without `force`, at least `pause` times the usual
    // pause must have passed since the last flashes.
    virtual void zapMonsters(const std::vector<Hittable*>& monsters, double pause = 1,
                             bool force = false) = 0;
};

// Leads the waves against a team.
struct WaveDirector {
    virtual ~WaveDirector() = default;
    static WaveDirector* of(std::string_view teamId);    // none if this team has no waves
    virtual Hittable* getMonster(int64_t uid) const = 0; // none if there is no such monster any more
    virtual void kolvLostHealth(double damage) = 0; // called for each hit, even if the Kolv can't be harmed
};
