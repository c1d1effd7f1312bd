// A monster on long legs. It shoots glowing pods from its antlers while it approaches, stops, and stamps on
// the ground, which sends a ridge of earth against the hull. The host starts each barrage, so that it is the
// same on all peers.
#pragma once
#include "content/monster/GroundMonster.h"

class Stag : public GroundMonster {
    NODE(Stag, GroundMonster)
public:
    bool walking = true;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override { return readStart(in); }

    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void stagger() override { animation("hit"); }
    void resumeAfterStagger() override;
    void frameShown(int frame) override;
    void animationEnded() override;

protected:
    void record(Record& r) override;

private:
    void shoot(Vec2 from, Random& draws);
    void startBarrage(int number);
    void pound();
    int barrage = 0; // number of the present barrage; the shots' random numbers depend on it
    int lastWalkFrame = 0;
};
