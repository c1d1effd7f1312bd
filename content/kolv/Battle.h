// What takes part in the battles of a Kolv without being one of its weapons.
#pragma once
#include <string>

// In the group of its team and "-battle-start-stop-listener": each time a station's weapons rise or rest.
struct BattleListener {
    virtual ~BattleListener() = default;
    virtual void start() = 0;
    virtual void stop() = 0;
};

// In the groups of its team and "-kolv_ability1" or "-kolv_ability2": what the two keys of a battle set off.
// The first that has a use for the press takes it, on every peer alike.
struct BattleAbility {
    virtual ~BattleAbility() = default;
    virtual bool executeBattle1() { return false; }
    virtual bool executeBattle2() { return false; }
    virtual std::string getBattleAbilityName() const = 0; // empty: no hint
};
