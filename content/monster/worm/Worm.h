// A monster that comes up out of the ground far from the Kolv, spits a rock at it, and goes down again. Below
// the ground it can't be hit. The host decides when it comes up and spits, and where it aims.
#pragma once
#include "content/monster/GroundMonster.h"

class Worm : public GroundMonster {
    NODE(Worm, GroundMonster)
public:
    enum class Phase : uint8_t { BURROW, EMERGE, SHOOT, DIE }; // packets contain these numbers
    Phase phase = Phase::BURROW;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    bool awaitsPhase() const override { return cooldown <= 0 && phase < Phase::SHOOT; }
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void leave(double dt) override;
    void startLeaving() override;
    void handleFullStun() override;
    void resumeAfterStagger() override;
    void frameShown(int frame) override;
    void animationEnded() override;
    void animateDeath() override;

protected:
    void record(Record& r) override;

private:
    struct Plan { // what the host has decided for one appearance above the ground
        // Seconds: above the ground until it spits; there after that; then below the ground.
        double emerge = 0, shoot = 0, burrow = 0;
        Vec2 aim;
    };
    static void recordPlan(Record& r, Plan& plan);
    void decide(Phase next);
    void enter(Phase next);
    void burrow();
    Plan plan;
    double cooldown = 0;
    bool didShoot = false;
};
