// A monster like an upright seed with a lens. It teleports between the sides of the Kolv one to three times,
// and then charges a heavy shot, which a full stun cancels. The host decides about each teleport and shot.
#pragma once
#include "content/monster/FlyingMonster.h"

class Shifter : public FlyingMonster {
    NODE(Shifter, FlyingMonster)
public:
    enum Phase : uint8_t { SHOOT, TELEPORT, DIE, WAIT }; // packets contain these numbers
    Phase phase = TELEPORT;
    struct Plan {
        std::string side;
        Vec2 targetPos, randomShotPosition;
    };
    Plan plan;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == WAIT; }
    void remoteSetPhase(int phase, PackedByteStream& in) override;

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
    int teleportsLeft = 0; // number of teleports before the next shot; only the host's value counts
};
