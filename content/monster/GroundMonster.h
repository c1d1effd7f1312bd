// Walks to the Kolv on one of its world's ways until its fist reaches the hull, and then hits it with each run of
// its animation "attack". It never walks on. All peers see the same, as a walk is a matter of time alone.
#pragma once
#include "content/monster/Monster.h"

class Path;

class GroundMonster : public Monster {
    NODE(GroundMonster, Monster)
public:
    std::string variant; // its side: "left" or "right"
    bool walking = true;
    double progress = 0; // pixels along its way

    void init() override;
    void subProcess(double dt) override;
    void leave(double dt) override;
    void onGameLost() override;
    void resumeAfterStagger() override;
    void animateDeath() override;
    void kolvAcceptsDamage() override;
    void onBuilt() override;

protected:
    int punchFrame = 5;  // of "attack"
    double dustSize = 0; // of what each step stirs up; 0: it is too light for that, and to be heard

    // On the host: side, way and a number for the first picture. Empty if no way leads to the Kolv.
    static PackedByteStream beginSpawnData(std::string_view techId, const std::string& variant, const std::string& teamId, int pathIndex = -1);
    bool readStart(PackedByteStream& in);
    void readProgress(PackedByteStream& in); // -1: from the beginning
    bool takePlaces(); // the way and the hull of its side; false if there are none
    virtual void arrive() = 0;           // the fist is at the hull
    virtual void animationEnded() {}     // but not of its death

    // Parts of the record of a late copy
    void recordSide(Record& r);
    void recordPlace(Record& r); // where it stands and how it turns
    void recordFlip(Record& r);
    void recordSprite(Record& r);
    int64_t pathIndex = 0;
    double lastDelta = 0; // its sign: on which side the Kolv lies
    double distanceToMeleePoint = 10;

private:
    Vec2 pointAt(double distance) const;
    void frameShown(int frame);
    void endOfAnimation();
    void punch();
    void step();

    Weak<Path> path, meleeTarget;
    Node2D* hitPosition = nullptr;
};
