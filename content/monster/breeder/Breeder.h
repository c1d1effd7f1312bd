// Falls from high above onto the ground before the Kolv, stays there, and bears ticks that run at it. Badly
// hurt, it shuts itself in its armour for a while, once. The host tells each birth.
#pragma once
#include "content/monster/Flight.h"
#include "content/monster/GroundMonster.h"

class BloaterEgg;

class Breeder : public GroundMonster {
    NODE(Breeder, GroundMonster)
public:
    enum Phase : uint8_t { FALLING, APPEAR, BIRTH, IDLE, DIE, ARMOR, WAIT }; // the numbers travel
    Phase phase = FALLING;

    static Bytes get_spawn_data(const std::string& variant, const std::string& teamId);
    bool set_spawn_data(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == WAIT; }
    void remote_set_phase(int phase, PackedByteStream& in) override;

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
    std::string broken;                              // the animation that a stun has ended
    double restTime = 0, restLeft = 0, nextRest = 0; // seconds
    double armorTime = 0, restAfterArmor = 0, untilDrip = 0;
    int ticks = 0; // of the next birth
    bool wasArmored = false, isShut = false;
};
