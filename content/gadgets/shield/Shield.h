// The shield takes damage instead of its Kolv, and recovers with time. A team can buy one ability for
// battles: a blast, a mirror, or a time in which no damage gets through.
//
// Its numbers are properties of the team. Every peer computes each hit in the same way; only the host writes.
#pragma once
#include "content/kolv/Battle.h"
#include "content/kolv/Foes.h"
#include "engine/render/Sprite.h"
#include "systems/data/Data.h"

class Area;
class Kolv;
class TeslaArc;

class Shield : public Sprite, public PropertyListener, public BattleAbility, public Guard {
    NODE(Shield, Sprite)
public:
    // Waves until the shield can save the Kolv again.
    static constexpr int DESTRUCTION_PREVENTION_COOLDOWN = 3;
    enum class Mode : uint8_t { NOTHING, BLAST, REFLECT, INVULNERABLE };
    Mode mode = Mode::NOTHING; // the ability that the team got first; it stays for the whole run
    bool active = false;       // the ability is running

    double absorbDamage(double amount, Vec2 position) override;
    bool executeBattle1() override { return executeBattle1(0, true); }
    bool executeBattle1(double extraTime, bool useCharge);
    void deactivate();
    std::string getBattleAbilityName() const override;
    double getBattleAbilityDuration() const;
    // Shows lightning toward monsters, without damage. Too soon after other lightning, it only notes the
    // monsters, and strikes them with a later call. `force` strikes at once.
    void zapMonsters(const std::vector<Hittable*>& monsters, double pause = 1, bool force = false) override;

    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setStage(int stage); // 0: the Kolv has no shield
    void overcharge(bool on);
    double value(std::string_view key) const { return Data->ofOr(teamId, key, 0).real(); }
    void write(std::string_view key, const Value& value) const;
    void appear();
    void choose(Mode wanted, bool isBought);
    void changeWave(bool wasPresent, bool isPresent);
    void setGrowthTime(double share, double before);
    bool preventsDestruction(double amount, double passing);
    void remoteExecuteBattle1(double extraTime);
    void run(double time);
    void recharge(double dt);
    void runBlast(double dt);
    void runMirror();
    void play(std::string_view sound) const;

    std::string teamId;
    Kolv* kolv = nullptr;
    Area *blast = nullptr, *mirror = nullptr;
    TeslaArc *surfaceArc = nullptr, *shootArc = nullptr;

    double chargedAfter = 1;                // seconds from empty to full strength
    double lastDuration = 0, remaining = 0; // seconds of the ability: in all, and left
    double shelter = 0; // seconds left without any damage, after the shield has saved the Kolv
    double untilArc = 0.1, sinceZap = 0, nextZap = 0.1;
    std::vector<Weak<Node>> shots; // shots that have entered the mirror since the last frame
    std::vector<Weak<Hittable>> bufferedMonsters;
};
