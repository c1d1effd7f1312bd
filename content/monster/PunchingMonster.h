// Walks up until its fist reaches the hull, and then hits it with each run of its animation "attack". It
// never walks on.
#pragma once
#include "content/monster/GroundMonster.h"

class PunchingMonster : public GroundMonster {
    NODE(PunchingMonster, GroundMonster)
public:
    bool walking = true;

    void init() override;
    void subProcess(double dt) override;
    void resumeAfterStagger() override;
    void frameShown(int frame) override;
    void kolvAcceptsDamage() override;
    void onBuilt() override;

protected:
    int punchFrame = 5;  // of "attack"
    double dustSize = 0; // of what each step stirs up; 0: it is too light for that, and to be heard

    static PackedByteStream beginSpawnData(std::string_view techId, const std::string& variant,
                                           const std::string& teamId, int pathIndex = -1);
    bool readStart(PackedByteStream& in);
    void readProgress(PackedByteStream& in); // -1: from the beginning
    void record(Record& r) override;
    virtual void arrive() = 0; // the fist is at the hull
    void punch();
    void step();
    Node2D* hitPosition = nullptr;
    Weak<Path> meleeTarget; // the hull on its side, unless its rules name another
};
