// What a Kolv fights with, as far as its players read of it.
#pragma once
#include "content/kolv/Battle.h"
#include "engine/scene/Node.h"

struct Arm : Node, WeaponActions, BattleAbility {
    NODE(Arm, Node)
public:
    std::string fire = "Shoot", special, ability = "Shield";
    void onBuilt() override {
        join("team1-primaryweapon");
        join("team1-kolv_ability1");
    }
    std::string getFireName() const override { return fire; }
    std::string getSpecialName() const override { return special; }
    std::string getBattleAbilityName() const override { return ability; }
};
