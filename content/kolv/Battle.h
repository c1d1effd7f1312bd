// Interfaces for things that take part in a Kolv's battles without being its weapons.
#pragma once
#include <string>

// Hears when a station's weapons start or stop. Listeners join the group of their team, such as
// "team1-battle-start-stop-listener".
struct BattleListener {
    virtual ~BattleListener() = default;
    virtual void start() = 0;
    virtual void stop() = 0;
};

// Something that one of the two ability keys of a battle sets off. It joins a group of its team, such as
// "team1-kolv_ability1" or "team1-kolv_ability2". A key press goes from member to member of the group, until
// one of the functions returns true.
struct BattleAbility {
    virtual ~BattleAbility() = default;
    virtual bool executeBattle1() { return false; }
    virtual bool executeBattle2() { return false; }
    virtual std::string getBattleAbilityName() const = 0; // empty: no hint is shown
};
