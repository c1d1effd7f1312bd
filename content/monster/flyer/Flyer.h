// Flies far off from one side of the Kolv to the other, comes near, shoots a few times, and goes off again.
// It can be hit only while it is near. The host draws where it goes and what it aims at; all peers fly and
// shoot the same. Kinds that visit the Kolv in the same way build on it.
#pragma once
#include "content/monster/FlyingMonster.h"

class Flyer : public FlyingMonster {
    NODE(Flyer, FlyingMonster)
public:
    enum Phase : uint8_t { GROW, SHOOT, SHRINK, MOVE, DIE, WAIT }; // the numbers travel
    Phase phase = MOVE;

    static Bytes get_spawn_data(const std::string& variant, const std::string& teamId);
    bool set_spawn_data(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == WAIT; }
    void remote_set_phase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void handleFullStun() override { stagger(); }
    void stagger() override;
    void resumeAfterStagger() override;
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;

    struct Visit : Goal {                    // of a point beside the Kolv
        double rotRandom = 0, dirRandom = 0; // how the way there is bent
        std::vector<Vec2> shots;             // their aims; the last is the first
    };
    Visit visit;

protected:
    struct Manner { // in which such kinds differ
        std::string techId, height;
        double steadiness;       // of how often they shoot, see stabilizedRandomInt
        double bend, bendLength; // of their ways: half-turns, and pixels
        Easing easing;
        bool hides; // while it is far off
    };
    static const Manner OWN;
    virtual const Manner& manner() const { return OWN; }
    virtual std::string shot() { return "shoot"; } // its animation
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
