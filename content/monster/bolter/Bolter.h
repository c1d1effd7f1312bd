// A monster that flies to a place beside the Kolv, hovers there, and strikes the hull with lightning, again
// and again. A full stun cancels the strike that it is charging.
#pragma once
#include "content/monster/FlyingMonster.h"
#include "engine/render/AnimatedSprite.h"

class Bolter : public FlyingMonster {
    NODE(Bolter, FlyingMonster)
public:
    enum Phase : uint8_t { ENTER, SHOOT, DIE }; // packets contain these numbers
    Phase phase = ENTER;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void startLeaving() override;
    void handleFullStun() override;
    void resumeAfterStagger() override { animation(phase == SHOOT ? "idle" : "fly"); }
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;
    void onBuilt() override { bolt = child<AnimatedSprite>("Bolt"); }
    Vec2 boltEnd() const;

protected:
    void record(Record& r) override;

private:
    void charge();
    void strike();
    void breakOff();
    AnimatedSprite* bolt = nullptr;
};
