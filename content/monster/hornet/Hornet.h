// A monster that approaches in five dashes with short rests between them, stings the hull a few times, and
// then crosses to the other side to do the same. All peers compute its approach from the same random numbers;
// the host decides when it crosses, and where it flies then.
#pragma once
#include "content/monster/FlyingMonster.h"
#include "engine/math/Noise.h"

class Hornet : public FlyingMonster {
    NODE(Hornet, FlyingMonster)
public:
    enum Phase : uint8_t { // packets contain these numbers
        ENTER,
        ATTACK,
        START_CHANGE_POSITION,
        CHANGE_POSITION,
        END_CHANGE_POSITION,
        DIE,
        IDLE,
        WAIT
    };
    Phase phase = ENTER;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == WAIT; }
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void leave(double dt) override { rise(dt, 30, 0.2); }
    void startLeaving() override;
    void handleFullStun() override;
    void stagger() override { animation("hit"); }
    void resumeAfterStagger() override;
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;

    struct Dash {
        Vec2 to;
        double rest; // seconds of rest after the dash
    };
    struct Visit { // one visit to a side of the hull
        std::string side;
        std::vector<Dash> dashes; // dashes that are left; the last one is used first
        // stings: how many are left; loops: how often the animation "fly" still runs before the hornet stings
        // or flies to the other side.
        int stings = 0, loops = 0;
        void draw();
        void record(Record& r);
    };
    Visit visit;
    Vec2 stingPosition() const { return child<Node2D>("StingPosition")->globalPosition(); }

protected:
    void record(Record& r) override;

private:
    static double drawRest();
    Vec2 placeBeside(const std::string& side, Random& random) const;
    void startDash(double restShare = 1);
    void dash();
    void endDash();
    void hover(double dt);
    void decide();
    void cross();
    void sting();
    void pierce();
    bool isFresh = true; // it hasn't stung since its last dash
    double rest = 0;     // seconds left of its rest
    Noise noise;
    double noiseTime = 0;
};
