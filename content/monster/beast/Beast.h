// Gallops up, rears to roar, gallops on, and leaps onto the hull, which it hammers until it dies.
#pragma once
#include "content/monster/Leap.h"
#include "content/monster/PunchingMonster.h"

class Beast : public PunchingMonster {
    NODE(Beast, PunchingMonster)
public:
    enum class Phase : uint8_t { WALK1, THREATEN, WALK2, JUMP, BASH, DIE };
    Phase phase = Phase::WALK1;

    static Bytes get_spawn_data(const std::string& variant, const std::string& teamId);
    bool set_spawn_data(PackedByteStream& in) override { return readStart(in); }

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
    void arrive() override {} // it leaps long before
    void record(Record& r) override;

private:
    void runOn();
    void jump();
    double targetProgress = 0; // where it roars, and then where it leaps
    Leap leap;
};
