// A monster that flies over the Kolv and fires fans of eight shots. Below 60% of its health it closes its
// shell, only once, and opens it after some seconds without hits. Below a third it throws off both arms, from
// which muckers hatch, and goes on shooting. The host decides when it closes, opens, and throws.
#pragma once
#include "content/monster/FlyingMonster.h"

class Scarab : public FlyingMonster {
    NODE(Scarab, FlyingMonster)
public:
    // Packets contain these numbers.
    enum class Phase : uint8_t { ENTER, SHOOT, SHRINK, GROW, PROTECTED, ARMOFF, DIE };
    Phase phase = Phase::ENTER;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void startLeaving() override;
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;

protected:
    void record(Record& r) override;
    std::string_view hitArea() const override;

private:
    void recordStep(Record& r, float& health, Random& draws);
    void clang();
    void tell(Phase next);
    void enter(Phase next);
    void shut(bool closed);
    void throwArms();
    void shoot();
    void fan();
    void spit(int side);
    void lob(Vec2 direction, double speed);
    void silence();
    double cooldown = 0, protectedDuration = 0;
    bool wasProtected = false;
};
