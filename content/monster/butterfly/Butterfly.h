// A monster that flies high over the Kolv from side to side and drops small shots on it, three at a time. All
// peers draw the same random targets; the host decides where it flies next.
#pragma once
#include "content/monster/FlyingMonster.h"

class Butterfly : public FlyingMonster {
    NODE(Butterfly, FlyingMonster)
public:
    enum Phase : uint8_t { TURNING = 1, MOVE, DIE, WAIT }; // packets contain these numbers
    Phase phase = MOVE;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == WAIT; }
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void handleFullStun() override { stagger(); }
    void stagger() override { animation("hit"); }
    void resumeAfterStagger() override { animation(phase == TURNING ? "turn" : "fly"); }
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;

protected:
    void record(Record& r) override;

private:
    void recordStep(Record& r, Goal& goal, int& turns);
    void fly();
    void turnBack();
    void rain(double dt);
    Vec2 nearSide() const; // a fixed point near it, from which it chooses its targets
    Goal goal;
    // Turns made so far; bursts left before the next turn; shots left in the present burst.
    int turns = 0, bursts = 0, drops = 0;
    double untilAttack = 2, untilNextDrop = 0; // seconds
};
