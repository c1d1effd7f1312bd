// A small monster that comes in swarms. It runs up, jumps at the Kolv and bursts there. Other monsters may
// throw it:
//   Tick::getSpawnData("left", teamId, 0, type, position(), {0, -9})
#pragma once
#include "content/monster/GroundMonster.h"
#include "content/monster/Leap.h"

class Tick : public GroundMonster {
    NODE(Tick, GroundMonster)
public:
    enum class Phase : uint8_t { THROWN, WALK, JUMP, EXPLODE };
    Phase phase = Phase::WALK;

    // Writes the packet for a new tick. All ticks of a group together count as one monster of the wave; a
    // tick that another monster has thrown doesn't count.
    static Bytes getSpawnData(const std::string& variant, const std::string& teamId, int groupSize,
                              int thrower = -1, Vec2 thrownFromPosition = {}, Vec2 tickSpawnPosition = {});
    bool setSpawnData(PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void startLeaving() override;
    void handleFullStun() override { animation("hit"); }
    void stagger() override { receiveDamage = 99; }
    void resumeAfterStagger() override { receiveDamage = 99; }
    void animateDeath() override;
    void frameShown(int frame) override;

protected:
    std::string_view wayKey() const override { return "tick"; } // also for the big tick
    virtual bool canGoHome() const { return phase == Phase::WALK; }
    void record(Record& r) override;

    // ---- differences between small and big ticks ----
    int blastFrame = 7; // frame of "explode" in which it does damage
    // Pixels: least distance from the target at which it jumps, and least height of the jump.
    double jumpsFrom = 70, jumpsOver = 30;
    double wanders = 5; // its largest distance from its path, in pixels

private:
    void startWalking();
    void jump();
    void blast();
    void playAmongOthers(std::string_view name);
    Leap leap;
    Vec2 target;
    double targetProgress = 0; // distance from the target at which it jumps, in pixels
    double rest = 0;           // seconds for which a thrown tick lies on the ground
};
