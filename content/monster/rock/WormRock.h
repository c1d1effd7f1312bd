// A rock that a worm spits. It falls on the Kolv after two seconds, unless it is shot in the air.
#pragma once
#include "content/monster/Leap.h"
#include "content/monster/Monster.h"
#include "content/monster/MonsterProjectile.h"

class WormRock : public Monster, public Missile {
    NODE(WormRock, Monster)
public:
    static Bytes getSpawnData(bool flipH, Vec2 spawnPosition, Vec2 targetPosition,
                              const std::string& damageSource);
    bool setSpawnData(PackedByteStream& in) override;
    void init() override;
    void subProcess(double dt) override;
    void startLeaving() override { perish(); }
    void animateDeath() override;
    void kolvReflectsDamage(double returnedDamage = 0, double returnedSpeed = 1, double damageModifier = 1,
                            double duration = 0) override;
    void kolvAbsorbsDamage() override;

protected:
    void record(Record& r) override;

private:
    void hitKolv();
    void end(std::string_view picture, std::string_view sound);
    Leap leap;
};
