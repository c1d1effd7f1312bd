// Flies far off from one side of the Kolv to the other, comes near, shoots a few times, and goes off again. It can be
// hit only while it is near. The host draws where it goes and what it aims at; all peers fly and shoot the same.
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

    struct Visit { // of a point beside the Kolv
        std::string side;
        Vec2 point;
        double rotRandom = 0, dirRandom = 0; // how the way there is bent
        std::vector<Vec2> shots;             // their aims; the last is the first
    };
    Visit visit;

protected:
    void record(Record& r) override;

private:
    static Visit draw(const std::string& teamId, const std::string& side, Vec2 point);
    static void recordPoint(Record& r, Visit& visit);
    static void recordAims(Record& r, Visit& visit);
    void fly();
    void grow();
    void shoot();
    void shrink();
    void moveOn();
    void fire();
};
