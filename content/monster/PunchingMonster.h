// A monster that walks until its fist reaches the hull, and then stays there and hits it with each run of its
// animation "attack". Its scene needs a node "HitPosition" where the fist is.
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
    int punchFrame = 5;  // frame of "attack" in which it hits the hull
    double dustSize = 0; // size of the dust at each step; 0: neither dust nor sound

    static PackedByteStream beginSpawnData(std::string_view techId, const std::string& variant,
                                           const std::string& teamId, int pathIndex = -1);
    bool readStart(PackedByteStream& in);
    void readProgress(PackedByteStream& in); // where on its path it starts; -1: at the beginning
    void record(Record& r) override;
    virtual void arrive() = 0; // called when the fist reaches the hull
    void punch();
    void step();
    Node2D* hitPosition = nullptr;
    // The part of the hull that it hits: the side from which it comes, unless the property "meleetarget"
    // names another one.
    Weak<Path> meleeTarget;
};
