// Two hammers on a Kolv's hull. At a press they clash over its top, and a ring runs out that strikes and
// stuns each monster once; then they slide back, and they need a while until they are ready again.
#pragma once
#include "content/kolv/Battle.h"
#include "content/kolv/Mounted.h"
#include "engine/math/ValueCurve.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class Sprite;
struct Hittable;

class ShockwaveHammer : public Node2D, public Owned, public Mounted, public BattleAbility, public Saveable {
    NODE(ShockwaveHammer, Node2D)
public:
    Shared<ValueCurve> crashCurve; // the strike: 0 at rest, 1 where the hammers meet

    bool isInCooldown() const { return time >= 0 && time < readyAt(); } // true during the strike, too
    bool executeBattle2() override;
    std::string getBattleAbilityName() const override { return "upgrades.shockwave.abilityname"; }

    void init(CupolaPath* path) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    double readyAt() const;
    void setSize(int number);
    void remoteExecuteBattle2();
    void executeAttack();
    void clash();
    void hitMonster(Hittable* monster, std::string source, double damage, double stun, bool immediateStun);
    void pose();
    void flash(double magnitude);
    void play(const std::string& sound) const; // plays the variant for this size of hammer

    int size = 0;
    // `time`: seconds since the press, or -1 when all is over. `cooldown`: seconds from the strike until the
    // hammers are ready again.
    double time = -1, cooldown = 0;
    CupolaPath* rail = nullptr;
    Sprite *right = nullptr, *left = nullptr;
};
