// An upright seed with one lens. Jumps from one side of the sky to the other, one to three times, and then charges one
// heavy shot; a full stun takes it away. The host tells each jump and each shot.
#pragma once
#include "content/monster/FlyingMonster.h"

class Shifter : public FlyingMonster {
    NODE(Shifter, FlyingMonster)
public:
    enum Phase : uint8_t { SHOOT, TELEPORT, DIE, WAIT }; // the numbers travel
    Phase phase = TELEPORT;
    struct Plan {
        std::string side;
        Vec2 targetPos, randomShotPosition;
    };
    Plan plan;

    static Bytes get_spawn_data(const std::string& variant, const std::string& teamId);
    bool set_spawn_data(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == WAIT; }
    void remote_set_phase(int phase, PackedByteStream& in) override;

    void init() override;
    void leave(double) override {}
    void startLeaving() override;
    void handleFullStun() override;
    void resumeAfterStagger() override;
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;

protected:
    void record(Record& r) override;

private:
    static void recordPlan(Record& r, Plan& plan);
    void finishTeleport();
    void goOn();
    void tell(Phase next);
    void enter(Phase next);
    int teleportsLeft = 0; // before the next shot; the host's counts
};
