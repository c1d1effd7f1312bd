// A stone monster that rolls up to the hull, stands up, and hits it faster and faster.
#pragma once
#include "content/monster/PunchingMonster.h"

class Rockman : public PunchingMonster {
    NODE(Rockman, PunchingMonster)
public:
    enum class State : uint8_t { WALK, STANDUP, ATTACK, DIE };
    State state = State::WALK;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override { return readStart(in); }
    void init() override;
    void subProcess(double dt) override;
    void stagger() override { animation("hit"); }
    void animateDeath() override;

protected:
    void arrive() override;
    void animationEnded() override;
    void record(Record& r) override;

private:
    double initialPunchSpeed = 1, additionalPunchSpeed = 0, speedupTime = 0, currentAttackTime = 0;
};
