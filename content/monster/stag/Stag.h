// On stilts: shakes glowing pods out of its antlers while it comes nearer, stops, and pounds the ground until a ridge of
// earth runs against the hull. The host begins each barrage, so that all peers see the same.
#pragma once
#include "content/monster/GroundMonster.h"

class Stag : public GroundMonster {
    NODE(Stag, GroundMonster)
public:
    bool walking = true;

    static Bytes get_spawn_data(const std::string& variant, const std::string& teamId);
    bool set_spawn_data(PackedByteStream& in) override { return readStart(in); }

    void remote_set_phase(int phase, PackedByteStream& in) override;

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
    int barrage = 0; // its number: each shot has dice of its own
    int lastWalkFrame = 0;
};
