// A fast monster that gallops up, stops to roar, gallops on, and jumps onto the hull, which it hits until it
// dies.
#pragma once
#include "content/monster/Leap.h"
#include "content/monster/PunchingMonster.h"

class Beast : public PunchingMonster {
    NODE(Beast, PunchingMonster)
public:
    enum class Phase : uint8_t { WALK1, THREATEN, WALK2, JUMP, BASH, DIE };
    Phase phase = Phase::WALK1;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override { return readStart(in); }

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
    void arrive() override {} // not needed, as it jumps long before its fists reach the hull
    void record(Record& r) override;

private:
    void runOn();
    void jump();
    double targetProgress = 0; // pixels along its path: where it roars, and later where it jumps
    Leap leap;
};
