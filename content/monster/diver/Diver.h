// A monster with a huge beak. It hovers high beside the Kolv, warns where it will strike, and dives into the
// hull; then it pulls itself out and starts again. It can be hit only from the dive until it rises again, and
// any hit during the dive kills it. The host decides when each further warning starts.
#pragma once
#include "content/monster/FlyingMonster.h"

class Diver : public FlyingMonster {
    NODE(Diver, FlyingMonster)
public:
    enum class Phase : uint8_t { ANNOUNCE, DIVE, STICK, RETREAT, RISE, GO_TO_DIVE_POSITION, DIE_DIVE };
    Phase phase = Phase::ANNOUNCE;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    bool awaitsPhase() const override { return phase == Phase::GO_TO_DIVE_POSITION && flight.isOver(); }
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void physicsStep(double dt) override;
    void handleDamage() override;
    void handleFullStun() override { animation("hit"); }
    void resumeAfterStagger() override;
    void kolvAcceptsDamage() override;
    void kolvReflectsDamage(double returnedDamage = 0, double returnedSpeed = 1, double damageModifier = 1,
                            double duration = 0) override;
    void leave(double dt) override;
    void startLeaving() override;
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;
    void onBuilt() override;

protected:
    void record(Record& r) override;

private:
    bool findPlaces();
    void flyTo(Vec2 goal, std::string_view speed);
    void announce();
    void warn();
    void dive();
    void strike();
    void pullOut();
    void retreat();
    bool fromRight = false;
    double cooldown = 0; // seconds left of the warning
    Vec2 kolvTarget, divePosition, retreatPosition;
};
