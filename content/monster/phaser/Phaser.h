// A pale, thin monster with a blade for an arm. It gets nearer in six short appearances, alternately high and
// low, strikes the hull, disappears, and comes back on the other side. It can be hit only while it is
// visible. The host starts each appearance.
#pragma once
#include "content/monster/GroundMonster.h"

class Phaser : public GroundMonster {
    NODE(Phaser, GroundMonster)
public:
    // Packets contain these numbers. In MOVE_IN the phaser is invisible, between two appearances.
    enum class Phase : uint8_t { MOVE_IN, ATTACK, IDLE, DIE };
    Phase phase = Phase::MOVE_IN;
    int teleportsLeft = 7; // number of teleports until it stands at the hull

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override { return readStart(in); }
    bool awaitsPhase() const override { return phase == Phase::MOVE_IN; }
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void leave(double) override {}
    void startLeaving() override;
    void handleFullStun() override;
    void resumeAfterStagger() override;
    void frameShown(int frame) override;
    void animationEnded() override;
    void animateDeath() override;

protected:
    void record(Record& r) override;

private:
    void moveToKolv();
    void appear();
    Vec2 place() const;
    double hull() const;
    void vanish(std::string_view picture);
    void hitKolv();
    double cooldown = 0;
    bool didStrike = false;
};
