// A monster that falls onto the ground in front of the Kolv, stays there, and gives birth to ticks that run
// at the Kolv. When it has lost 30% of its health, it closes its armour for a while, only once. The host
// decides about each birth.
#pragma once
#include "content/monster/Flight.h"
#include "content/monster/GroundMonster.h"

class BloaterEgg;

class Breeder : public GroundMonster {
    NODE(Breeder, GroundMonster)
public:
    enum Phase : uint8_t { FALLING, APPEAR, BIRTH, IDLE, DIE, ARMOR, WAIT }; // packets contain these numbers
    Phase phase = FALLING;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == WAIT; }
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void hit(const std::string& source, double damage, double stun, bool immediateStun = false) override;
    void init() override;
    void subProcess(double dt) override;
    void leave(double dt) override;
    void startLeaving() override;
    void handleFullStun() override;
    void stagger() override { animation("hit"); }
    void resumeAfterStagger() override;
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;
    void onBuilt() override;

protected:
    void record(Record& r) override;

private:
    void fall(double dt);
    void land();
    void rest(double seconds);
    void ripen();
    void giveBirth();
    void startBirth();
    void bearTicks();
    void armUp();
    void spill(int dark, int light) const;
    void showEggs(bool shown);
    Vec2 opening() const;

    std::vector<BloaterEgg*> eggs;
    Flight flight;
    std::string broken; // the animation that a stun has interrupted
    // Seconds. restTime: the whole rest between two births; restLeft: what is left of it, or of the time in
    // armour; nextRest: the rest after the next birth.
    double restTime = 0, restLeft = 0, nextRest = 0;
    double armorTime = 0, restAfterArmor = 0, untilDrip = 0;
    int ticks = 0; // how many monsters of the kind "tick" are born next
    bool wasArmored = false, isShut = false;
};
