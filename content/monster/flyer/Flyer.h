// A monster that flies from side to side in the distance, comes near, shoots a few times, and retreats again.
// It can be hit only while it is near. The host chooses its goals and targets, and all peers use the same
// ones. Monsters that attack in the same way derive from this class.
#pragma once
#include "content/monster/FlyingMonster.h"

class Flyer : public FlyingMonster {
    NODE(Flyer, FlyingMonster)
public:
    enum Phase : uint8_t { GROW, SHOOT, SHRINK, MOVE, DIE, WAIT }; // packets contain these numbers
    Phase phase = MOVE;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == WAIT; }
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void handleFullStun() override { stagger(); }
    void stagger() override;
    void resumeAfterStagger() override;
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;

    struct Visit : Goal {                    // one approach to a point beside the Kolv
        double rotRandom = 0, dirRandom = 0; // random numbers for the curve of its flight, 0 to 1
        std::vector<Vec2> shots;             // the targets of its shots; the last one is used first
    };
    Visit visit;

protected:
    struct Manner { // the differences between kinds that derive from Flyer
        std::string techId, height;
        double shotCountThreshold; // `threshold` of stabilizedRandomInt, which draws the number of shots
        double bend, bendLength; // how far its flight curves: an angle in half turns, and a length in pixels
        Easing easing;
        bool hides; // true: can't be hit while it is in the distance
    };
    static const Manner OWN;
    virtual const Manner& manner() const { return OWN; }
    virtual std::string shot() { return "shoot"; } // name of the animation with which it shoots
    static Bytes startVisits(const Manner& manner, const std::string& variant, const std::string& side,
                             const std::string& teamId);
    void record(Record& r) override;
    void arrive();
    void shoot();
    void shrink();
    void moveOn();
    void fire();

private:
    static void drawAims(Visit& visit, const Manner& manner, const std::string& teamId);
    static void recordAims(Record& r, Visit& visit);
    void fly();
};
