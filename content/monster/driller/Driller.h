// A monster as tall as the Kolv. It approaches slowly, kneels down against the hull, and drills into it
// without a pause.
#pragma once
#include "content/monster/PunchingMonster.h"

class Driller : public PunchingMonster {
    NODE(Driller, PunchingMonster)
public:
    enum class Phase : uint8_t { WALK, SETTLE, PREPARE, IDLE, DRILL_IN, DRILL, DIE };
    Phase phase = Phase::WALK;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override { return readStart(in); }

    void init() override;
    void subProcess(double dt) override;
    void startLeaving() override { perish(); } // it dies, as it is too heavy to turn around
    void handleFullStun() override;
    void resumeAfterStagger() override;
    void frameShown(int frame) override;
    void animationEnded() override;
    void animateDeath() override;
    void kolvAcceptsDamage() override {} // nothing to show, as dust appears where it drills
    void kolvReflectsDamage(double returnedDamage = 0, double returnedSpeed = 1, double damageModifier = 1,
                            double duration = 0) override;

protected:
    void arrive() override { enter(Phase::SETTLE); }
    void record(Record& r) override;

private:
    void enter(Phase next);
    void drill(bool on);
    double damageSum = 0, sinceThorn = 0;
};
